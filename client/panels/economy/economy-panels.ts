/*
 * Describes three panels as data, keyed by name, with the functions that draw them and keep them
 * current. The market wraps two of its functions to pick what they need from the context; the
 * others are passed as they are.
 */
import type { Panel } from '../../core/panels.ts';
import { marketSignature } from './market/market-refresh.ts';
import { renderMarket, resumeMarket } from './market/market-ui.ts';
import { followTrade, renderTrade } from './trade/trade-ui.ts';
import { warehouseSignature } from './warehouse/warehouse-refresh.ts';
import { renderWarehouse } from './warehouse/warehouse-ui.ts';

/** The warehouse, the market and trading between players. */
export const ECONOMY_PANELS: Readonly<Record<string, Panel>> = {
  warehouse: {
    talk: { with: ['warehouse'], stays: true },
    casual: true,
    sheet: 'warehouse-drawer',
    render: renderWarehouse,
    signature: warehouseSignature,
    followsConnection: true,
  },
  market: {
    talk: { with: ['player-market'] },
    casual: true,
    sheet: 'market-popup trade-drawer',
    // There must be a snapshot by now, as `state` is asserted.
    render: (root, { state, send }) => renderMarket(root, state!, send),
    signature: marketSignature,
    live(root, { state, connected, renderer }) {
      // Nothing is resumed until there is both a connection and a ready scene.
      if (connected && renderer.sceneReady) resumeMarket(root, state!.self.id);
    },
  },
  trade: { sheet: 'trade-popup trade-drawer', render: renderTrade, live: followTrade, followsConnection: true },
};
