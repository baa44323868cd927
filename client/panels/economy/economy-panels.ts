import type { Panel } from '../../core/panels.ts';
import { marketSignature } from './market/market-refresh.ts';
import { renderMarket, resumeMarket } from './market/market-ui.ts';
import { followTrade, renderTrade } from './trade/trade-ui.ts';
import { warehouseSignature } from './warehouse/warehouse-refresh.ts';
import { renderWarehouse } from './warehouse/warehouse-ui.ts';

/** Where things and money change their place: the town's warehouse, the market, and a trade face to face. */
export const ECONOMY_PANELS: Readonly<Record<string, Panel>> = {
  warehouse: { render: renderWarehouse, signature: warehouseSignature, followsConnection: true },
  market: {
    render: (root, { state, send }) => renderMarket(root, state!, send),
    signature: marketSignature,
    live(root, { state, connected, renderer }) {
      if (connected && renderer.sceneReady) resumeMarket(root, state!.self.id);
    },
  },
  trade: { render: renderTrade, live: followTrade, followsConnection: true },
};
