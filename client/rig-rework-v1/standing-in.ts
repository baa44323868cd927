import type { Appearance } from '../../shared/types/appearance.ts';
import { trimOldest } from '../kit/oldest.ts';
import type { CharacterView } from '../renderer/surface.ts';

const MOST_ACTORS = 64;

const NOTHING = {};
const UNDRESSED = { equipmentVisuals: NOTHING, look: NOTHING, equipment: NOTHING };

/** What somebody was last drawn in. */
type Worn = Pick<CharacterView, 'id' | 'appearance' | 'equipmentVisuals' | 'look'>;

/** How people are shown whose kit is still being made. */
export class StandingIn {
  private readonly worn = new Map<string, Worn>();
  private readonly plain = new Map<string, { of?: Appearance; colours: Appearance }>();

  /** Somebody was just drawn in this. */
  remember({ id, appearance, equipmentVisuals, look }: CharacterView): void {
    const last = this.worn.get(id);
    if (last && last.appearance === appearance && last.equipmentVisuals === equipmentVisuals) return;
    this.plain.delete(id);
    this.worn.delete(id);
    this.worn.set(id, { id: `${id} before`, appearance, equipmentVisuals, look });
    trimOldest(this.worn, MOST_ACTORS);
  }

  /** Whoever puts something on is seen as they were until it is sewn. */
  before({ id }: CharacterView): CharacterView | undefined {
    return this.worn.get(id) as CharacterView | undefined;
  }

  /**
   * Somebody whose first kit is still being sewn, as they stand and in their own colours. Gear, hair and steps of the base
   * sprites would take longer to come than the kit itself.
   */
  undressed(character: CharacterView): CharacterView {
    const { id, appearance } = character;
    let known = this.plain.get(id);
    if (!known || known.of !== appearance) {
      known = { of: appearance, colours: { ...appearance, rigHairId: undefined } };
      this.plain.set(id, known);
      trimOldest(this.plain, MOST_ACTORS);
    }
    return { ...character, ...UNDRESSED, appearance: known.colours, walking: false, action: null, fishing: null };
  }
}
