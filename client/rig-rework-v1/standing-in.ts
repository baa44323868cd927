import type { Appearance } from '../../shared/types/appearance.ts';
import { trimOldest } from '../kit/loading/oldest.ts';
import type { CharacterView } from '../renderer/surface.ts';

const MOST_ACTORS = 64;

const NOTHING = {};
const UNDRESSED = { equipmentVisuals: NOTHING, look: NOTHING, equipment: NOTHING };

/** What somebody was last drawn in. */
type Worn = Pick<CharacterView, 'id' | 'appearance' | 'equipmentVisuals' | 'look'>;

/** What to draw while a character's kit is being made. */
export class StandingIn {
  private readonly worn = new Map<string, Worn>();
  private readonly plain = new Map<string, { of?: Appearance; colours: Appearance }>();

  /** Call it when a character was drawn with its own kit. */
  remember({ id, appearance, equipmentVisuals, look }: CharacterView): void {
    const last = this.worn.get(id);
    if (last && last.appearance === appearance && last.equipmentVisuals === equipmentVisuals) return;
    this.plain.delete(id);
    this.worn.delete(id);
    this.worn.set(id, { id: `${id} before`, appearance, equipmentVisuals, look });
    trimOldest(this.worn, MOST_ACTORS);
  }

  /** The character in its previous clothes, shown until the kit with the new ones is ready. */
  before({ id }: CharacterView): CharacterView | undefined {
    return this.worn.get(id) as CharacterView | undefined;
  }

  /**
   * The character without equipment, standing still, in its own colours: shown until its first kit is ready. Sprites
   * for equipment, hair and movement would take longer to load than the kit itself.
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
