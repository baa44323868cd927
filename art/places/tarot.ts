/*
 * Draws a tarot card in coarse pixels, at a third of the wanted size, and then triples it.
 * tarotCard looks up the tale for an id, creates a Scene with the tale's mood and ground, and lets
 * the tale draw on it through chained calls. These calls all write to one shared picture, so what
 * is drawn later covers what came before, and a tale has to go from back to front. The finished
 * picture is copied into the frame. An id without a tale gets a patterned card with a lantern.
 */
import { INK, mix } from '../kit/color.ts';
import { of } from '../kit/palette.ts';
import { blit, colorAt, alphaAt, crop, bounds, fill, put, raster, type Raster } from '../kit/raster.ts';
import { small, type Sign } from '../icons/draw.ts';
import { beast } from '../beasts/beast.ts';
import { PETS } from '../beasts/pets.ts';
import { WILD_BEASTS } from '../beasts/wild.ts';
import { INFECTED } from '../people/cast/cast-infected.ts';
import { dressed, type Dress } from '../people/worn/dress.ts';
import { FRAME, figure } from '../people/figure.ts';
import { GAITS, STAND, chat, limb, walk, type Pose } from '../people/pose.ts';
import { sit } from '../people/doings/pastimes.ts';
import type { Direction } from '../people/skeleton.ts';
import { belt, sash } from '../people/worn/wardrobe.ts';
import { MOODS, sky, skyline, type MoodName } from './vista.ts';

/** The fortune teller's tarot cards, drawn with people and streets of the game. */

const GOLD = of.ochre;

/** Composes the picture of a card. `x` is the distance between the middle of a thing and that of the picture. */
class Scene {
  /**
   * The raster that the methods draw on directly. The field cannot be replaced, but its pixels
   * change with each call, and tarotCard reads it when the tale is done.
   */
  readonly picture: Raster;
  /**
   * The row where things with an up of 0 stand. Rows count downwards and up counts upwards, so the
   * methods subtract up from it; a negative up puts a thing lower in the picture, as if nearer to
   * the viewer.
   */
  readonly floor: number;
  /**
   * Not rounded, so it ends in a half for an odd width. The methods therefore round after adding
   * x, not before.
   */
  private readonly middle: number;

  /**
   * Paints the background before a tale adds anything. For a height of 100 the horizon lies at row
   * 72 and the floor at row 86, so people stand a little in front of the skyline. The id goes to
   * skyline, which lets the background differ between cards of the same mood.
   */
  constructor(width: number, height: number, mood: MoodName, id: string, ground: number) {
    this.floor = Math.round(height * 0.86);
    this.middle = width / 2;
    const horizon = Math.round(height * 0.72);
    // The moon is left out of the sky, so a tale that wants one draws it with disc.
    this.picture = sky(width, height, { ...MOODS[mood], moon: undefined }, horizon);
    skyline(this.picture, horizon, MOODS[mood], id, 0.5);
    // The ground darkens towards the viewer, row by row: the share of ink is 0.12 at the horizon
    // and approaches 0.42 at the lower edge.
    for (let y = horizon; y < height; y++)
      fill(this.picture, 0, y, width, 1, mix(ground, INK, 0.12 + (0.3 * (y - horizon)) / (height - horizon)));
    // Short light streaks, 3 to 6 pixels long, break up the ground. Multiples of 37 and 29 wrapped
    // by a remainder scatter them without chance, so a card of a given size comes out the same
    // each time.
    for (let i = 0; i < 24; i++)
      fill(
        this.picture,
        (i * 37) % width,
        horizon + 3 + ((i * 29) % (height - horizon)),
        3 + (i % 4),
        1,
        mix(ground, 0xffffff, 0.14),
      );
  }

  /**
   * Places a figure by its feet. The foot point of the frame is scaled by the same size as the
   * figure; without that, a small figure would float or stand beside its x.
   */
  person(dress: Dress, pose: Pose, way: Direction, x: number, up = 0, size = 0.86): this {
    const shown = figure(dressed(dress), pose, way, size).develop();
    blit(
      this.picture,
      shown,
      Math.round(this.middle + x - FRAME.footX * size),
      Math.round(this.floor - up - FRAME.footY * size),
    );
    return this;
  }

  /**
   * Pets are searched before wild beasts, so a name found in both gives the pet. The foot point is
   * the one used for people, and the animal is set 2 rows lower than a person with an up of 0.
   */
  animal(name: string, x: number, way: Direction, size = 1.1): this {
    const shown = beast((PETS[name] ?? WILD_BEASTS[name])!, {}, way, size).develop();
    blit(
      this.picture,
      shown,
      Math.round(this.middle + x - FRAME.footX * size),
      Math.round(this.floor + 2 - FRAME.footY * size),
    );
    return this;
  }

  /**
   * Places an icon by the middle of its lower edge, measured from its real size once drawn. The
   * magician's table is 22 high with a rim of one pixel, so the tools lie on it with an up of 23.
   */
  thing(sign: Sign, x: number, up = 0, most = 30): this {
    const shown = small(sign, most);
    blit(
      this.picture,
      shown,
      Math.round(this.middle + x - shown.width / 2),
      Math.round(this.floor - up - shown.height),
    );
    return this;
  }

  /**
   * A block with its lower edge at up. The width and height are those of the inside, and the rim
   * adds a pixel on each side, so 70 by 22 covers 72 by 24.
   */
  box(x: number, up: number, w: number, h: number, color: number, rim = INK): this {
    const left = Math.round(this.middle + x - w / 2);
    const top = Math.round(this.floor - up - h);
    // The rim is a larger rectangle that the coloured one then covers except for its edge. The
    // light row along the top comes last, or the colour would hide it.
    fill(this.picture, left - 1, top - 1, w + 2, h + 2, rim);
    fill(this.picture, left, top, w, h, color);
    fill(this.picture, left, top, w, 1, mix(color, 0xffffff, 0.3));
    return this;
  }

  /**
   * A round light, with optional rays. Two of them can form a shape: the moon's tale lays a dark
   * disc of radius 15 a little aside on a pale one of radius 19, which leaves a crescent.
   */
  disc(x: number, up: number, r: number, color: number, rays = 0): this {
    const [cx, cy] = [this.middle + x, this.floor - up];
    for (let y = -r * 2; y <= r * 2; y++)
      for (let dx = -r * 2; dx <= r * 2; dx++) {
        // The search covers a square of twice the radius, which has room for the rays, as they end
        // before 1.9 times the radius.
        const far = Math.hypot(dx, y);
        // The cosine peaks as many times around the circle as there are rays. The threshold rises
        // with the distance, so rays grow narrower outwards: for a radius of 17 it is about 0.51
        // at a distance of 19 and 0.89 at 32. With 0 rays the test stops at once.
        const ray =
          rays && far > r + 2 && far < r * 1.9 && Math.cos(Math.atan2(y, dx) * rays) > 0.45 + (far - r) / (r * 2);
        // The inner 0.8 of the radius keeps the pure colour. The edge and the rays are mixed with
        // orange, which gives the disc a warm border.
        if (far <= r || ray)
          put(this.picture, Math.round(cx + dx), Math.round(cy + y), far < r * 0.8 ? color : mix(color, 0xd98a3c, 0.3));
      }
    return this;
  }

  /**
   * Takes both ends as a distance from the middle and a height above the floor. The two ends must
   * differ, as the number of steps is a divisor.
   */
  line(ax: number, aUp: number, bx: number, bUp: number, color: number): this {
    // Counting steps along the longer direction moves at most one pixel at a time in either, so
    // the line has no gaps. From 0, 78 to -26, 4 there are 74 steps and 75 pixels.
    const steps = Math.max(Math.abs(bx - ax), Math.abs(bUp - aUp));
    for (let i = 0; i <= steps; i++)
      put(
        this.picture,
        Math.round(this.middle + ax + ((bx - ax) * i) / steps),
        Math.round(this.floor - aUp - ((bUp - aUp) * i) / steps),
        color,
      );
    return this;
  }

  /** Somebody who hangs by one foot. */
  hang(dress: Dress, x: number, up: number): this {
    // The figure is posed upright, with one leg straight and the other bent, and is only turned
    // over while it is copied below.
    const shown = figure(
      dressed(dress),
      { ...STAND, arms: [limb(0.2, 0.3, 0.5), limb(0.2, 0.3, 0.5)], legs: [limb(0, 0, 0.02), limb(0.5, 1.5, 0.1)] },
      'south',
      0.8,
    ).develop();
    // Cropped to its visible pixels, so that the straight foot lies on the last row and up can be
    // counted from it without the empty margin of the frame.
    const cut = crop(shown, bounds(shown));
    // Copies the rows in reverse: the head, at y 0, ends up lowest and the foot highest, at floor
    // - up + 1. The hanged man has an up of 126 and his rope ends at 124, so the foot overlaps it.
    // Empty pixels are skipped, or they would wipe out the background.
    for (let y = 0; y < cut.height; y++)
      for (let px = 0; px < cut.width; px++)
        if (alphaAt(cut, px, y))
          put(
            this.picture,
            Math.round(this.middle + x - cut.width / 2 + px),
            Math.round(this.floor - up + cut.height - y),
            colorAt(cut, px, y),
          );
    return this;
  }
}

const lurch = GAITS.shamble.rest;
/**
 * The entries of INFECTED are pairs of a gait and a dress. Only the dress is needed here, because
 * the pose is given separately.
 */
const walker = INFECTED['zombie-walker']![1];
const nurse = INFECTED['zombie-nurse']![1];
/**
 * Poses shared by several tales. They are objects that a tale spreads into a new one when it needs
 * other legs or arms; the sun's children take only the arms of OPEN and keep their walking legs.
 */
const POINT: Pose = { ...STAND, arms: [limb(1.4, 0.1, 0.1), limb(0.1, 0.2, 0.13)] };
const RAISED: Pose = { ...STAND, arms: [limb(2.3, 0.3, 0.2), limb(0.1, 0.2, 0.13)] };
const OPEN: Pose = { ...STAND, arms: [limb(0.4, 0.3, 1), limb(0.4, 0.3, 1)] };
const HELD: Pose = { ...STAND, arms: [limb(0.7, 1, -0.2), limb(0.7, 1, -0.2)] };

const WATER = 0x2f5f74;
const STONE = 0x5b5866;
const EARTH = 0x6a5a4a;
const GRASS = 0x4a6848;

/**
 * Mood and ground are kept apart from the drawing, since the Scene needs them for its background
 * before tell can run.
 */
type Tale = readonly [mood: MoodName, ground: number, tell: (scene: Scene) => void];

/**
 * The keys are the ids that tarotCard accepts as pictures. The order within a chain is the order
 * of depth: the magician is drawn before his table, so the table hides his legs, and his tools
 * follow so that they lie on top. Moving a call changes what covers what.
 */
const TALES: Record<string, Tale> = {
  fool: [
    'morning',
    GRASS,
    (s) =>
      s
        .box(-38, 0, 16, 64, 0x8d6242)
        .person(
          {
            build: 'slim',
            hair: ['wave', 'brown'],
            top: 'amber',
            bottom: 'denim',
            back: ['pack', 'coral'],
            worn: [belt(of.umber)],
          },
          walk(0.2),
          'south-east',
          -2,
        )
        .animal('dog', 32, 'south-east'),
  ],
  magician: [
    'dusk',
    STONE,
    (s) =>
      s
        .person(
          {
            skin: 'tan',
            hair: ['undercut', 'black'],
            face: ['goggles'],
            top: 'coral',
            sleeves: 0.4,
            bottom: 'slate',
            worn: [belt(of.amber)],
          },
          HELD,
          'south',
          0,
          6,
        )
        .box(0, 0, 70, 22, 0x8d6242)
        .thing(['rod', 'steel', 'rust'], -24, 23, 15)
        .thing(['wire', 'silver', 'amber'], -8, 23, 14)
        .thing(['scraps', 'iron', 'rust'], 9, 23, 15)
        .thing(['crossbow', 'steel', 'wood'], 25, 23, 17),
  ],
  'high-priestess': [
    'night',
    WATER,
    (s) =>
      s
        .box(-36, 8, 9, 92, 0xb8a98c)
        .box(36, 8, 9, 92, 0x4b5160)
        .box(0, 4, 84, 7, 0x8a8272)
        .box(0, -3, 96, 7, 0x746d60)
        .person(
          {
            build: 'woman',
            skin: 'fair',
            hair: ['none', 'black'],
            hat: ['hood', 'paper'],
            top: 'paper',
            sleeves: 1,
            hem: [0.95, 1, 'paper'],
            trousers: 0,
            left: ['book', 'violet'],
          },
          { ...sit(0), arms: [limb(0.5, 1, 0), limb(0.5, 1, 0)] },
          'south',
          0,
          10,
        ),
  ],
  empress: [
    'dawn',
    EARTH,
    (s) =>
      s
        .thing(['herb', 'leaf', 'moss'], -36, 2, 28)
        .thing(['herb', 'moss', 'leaf'], 36, 2, 28)
        .person(
          {
            build: 'matron',
            skin: 'tan',
            hair: ['bun', 'black'],
            hat: ['straw', 'sand', 'coral'],
            top: 'coral',
            hem: [0.9, 1.1, 'jade'],
            trousers: 0,
            left: ['tray', 'wood'],
          },
          HELD,
          'south',
          0,
        )
        .thing(['herb', 'leaf', 'leaf'], -20, -6, 22)
        .thing(['can', 'sky', 'paper'], 24, -6, 17),
  ],
  emperor: [
    'dusk',
    STONE,
    (s) =>
      s
        .box(0, 12, 42, 66, 0x49536a)
        .person(
          {
            build: 'broad',
            skin: 'brown',
            hair: ['crop', 'grey'],
            face: ['beard'],
            hat: ['peaked', 'navy', 'amber'],
            top: 'navy',
            sleeves: 1,
            bottom: 'coal',
            worn: [belt(of.amber), sash(of.brick)],
            left: ['clipboard', 'bone'],
          },
          { ...HELD, legs: [limb(1.3, 1.35, 0.24), limb(1.3, 1.35, 0.24)] },
          'south',
          0,
          6,
        )
        .thing(['sack', 'sand', 'khaki'], -34, -4, 24)
        .thing(['sack', 'khaki', 'sand'], 34, -4, 24)
        .thing(['sack', 'sand', 'khaki'], -14, -10, 21)
        .thing(['sack', 'khaki', 'wood'], 14, -10, 21),
  ],
  hierophant: [
    'dawn',
    STONE,
    (s) =>
      s
        .thing(['house', 'paper', 'amber'], 0, 24, 32)
        .person(
          {
            build: 'old',
            skin: 'brown',
            hair: ['none', 'black'],
            top: 'orange',
            sleeves: 0,
            hem: [0.95, 0.8, 'orange'],
            trousers: 0,
            worn: [sash(of.rust)],
            left: ['cane', 'wood'],
          },
          POINT,
          'south-east',
          -14,
        )
        .person({ build: 'teen', top: 'jade', bottom: 'slate' }, walk(0.3), 'north-east', 32, 4, 0.62)
        .person({ build: 'teen', top: 'coral', bottom: 'denim' }, { ...STAND, lean: 0.5 }, 'south-east', 18, -8, 0.62),
  ],
  lovers: [
    'dusk',
    0x746d60,
    (s) =>
      s
        .box(0, 20, 120, 4, 0xd9644f)
        .person(
          { skin: 'tan', hair: ['part', 'black'], top: 'denim', bottom: 'slate' },
          { ...STAND, turn: 0.6, arms: [limb(0.1, 0.2, 0.2), limb(0.15, 0.1, 0.42)] },
          'south',
          -14,
        )
        .person(
          {
            build: 'woman',
            skin: 'fair',
            hair: ['long', 'chestnut'],
            top: 'coral',
            hem: [0.7, 1, 'coral'],
            trousers: 0,
          },
          { ...STAND, turn: 0.6, arms: [limb(0.15, 0.1, 0.42), limb(0.1, 0.2, 0.2)] },
          'south',
          15,
        )
        .thing(['heart', 'coral', 'rose'], 0, 96, 17),
  ],
  chariot: [
    'morning',
    STONE,
    (s) =>
      s
        .thing(['box', 'wood', 'amber'], -34, 12, 30)
        .box(-34, 8, 38, 5, 0x8d6242)
        .thing(['tire', 'coal', 'steel'], -44, -3, 17)
        .thing(['tire', 'coal', 'steel'], -24, -4, 17)
        .person(
          {
            build: 'broad',
            skin: 'brown',
            hat: ['bandana', 'coral'],
            top: 'paper',
            sleeves: 0,
            bottom: 'denim',
            trousers: 0.6,
            worn: [belt(of.umber)],
          },
          { ...walk(0.15, 0.7, 0.2), lean: 0.3 },
          'east',
          14,
        )
        .line(-16, 16, 6, 34, 0xe9ac3f),
  ],
  strength: [
    'dusk',
    GRASS,
    (s) =>
      s.animal('zombie-dog', 20, 'south-west', 0.95).person(
        {
          build: 'woman',
          skin: 'tan',
          hair: ['ponytail', 'black'],
          top: 'amber',
          sleeves: 0,
          bottom: 'slate',
          right: ['pipe', 'steel'],
        },
        { ...STAND, lean: 0.14, arms: [limb(-0.2, 0.1, 0.2), limb(0.9, 0.2, -0.1)] },
        'south-east',
        -22,
      ),
  ],
  hermit: [
    'night',
    0x4b4658,
    (s) =>
      s
        .person(
          {
            build: 'old',
            skin: 'fair',
            hair: ['ring', 'white'],
            face: ['beard'],
            hat: ['hood', 'slate'],
            top: 'slate',
            sleeves: 1,
            hem: [0.95, 1, 'slate'],
            trousers: 0,
            left: ['cane', 'wood'],
          },
          { ...POINT, arms: [limb(1.25, 0.5, 0.1), limb(0.2, 0.4, 0.1)] },
          'south-east',
          -6,
        )
        .thing(['lantern', 'amber', 'coral'], 23, 36, 22)
        .box(0, -12, 110, 9, 0x746d60),
  ],
  wheel: [
    'night',
    STONE,
    (s) => {
      // The two supports run from the hub at a height of 78 down to 4, and come first so that the
      // wheel turns in front of them.
      s.line(0, 78, -26, 4, 0x8793a3).line(0, 78, 26, 4, 0x8793a3);
      // Forty small squares form the rim, at a radius of 40 around the hub; 6.283 is a full turn.
      // For i = 10 the angle is a quarter, which puts the square at 0, 118.
      for (let i = 0; i < 40; i++)
        s.box(Math.cos((i / 40) * 6.283) * 40, 78 + Math.sin((i / 40) * 6.283) * 40, 2, 2, 0xe9ac3f);
      // Eight spokes, a pixel shorter than the radius of the rim. They are drawn after it and
      // reach its inner side.
      for (let i = 0; i < 8; i++)
        s.line(0, 79, Math.cos((i / 8) * 6.283) * 39, 79 + Math.sin((i / 8) * 6.283) * 39, 0xa9822f);
      // The cabins use 68 and not 78, because thing counts up to the lower edge of an icon; this
      // lets them sit across the rim and not on top of it. Four colours for eight cabins give
      // opposite ones the same colour.
      for (let i = 0; i < 8; i++)
        s.thing(
          ['bucket', (['coral', 'jade', 'sky', 'amber'] as const)[i % 4]!, 'paper'],
          Math.cos((i / 8) * 6.283) * 40,
          68 + Math.sin((i / 8) * 6.283) * 40,
          15,
        );
      // Drawn last and below the floor line, so the child seen from behind stands in front of the
      // wheel.
      s.person({ build: 'teen', skin: 'tan', top: 'coral', bottom: 'denim' }, RAISED, 'north', 0, -6, 0.55);
    },
  ],
  justice: [
    'morning',
    EARTH,
    (s) =>
      s
        .person(
          { build: 'matron', skin: 'brown', hair: ['bun', 'grey'], top: 'violet', hem: [0.9, 1, 'plum'], trousers: 0 },
          RAISED,
          'south',
          0,
        )
        .line(-34, 84, 12, 84, 0xe9ac3f)
        .line(-34, 84, -40, 66, 0xcbb083)
        .line(-34, 84, -28, 66, 0xcbb083)
        .line(12, 84, 6, 66, 0xcbb083)
        .line(12, 84, 18, 66, 0xcbb083)
        .box(-34, 63, 15, 3, 0xe9ac3f)
        .box(12, 63, 15, 3, 0xe9ac3f)
        .thing(['sack', 'bone', 'wood'], -34, 66, 12)
        .thing(['stone', 'steel', 'silver'], 12, 66, 9),
  ],
  'hanged-man': [
    'night',
    0x3a3550,
    (s) =>
      s
        .line(-60, 150, 60, 142, 0x171a26)
        .line(-60, 151, 60, 143, 0x171a26)
        .line(0, 146, 0, 124, 0xcbb083)
        .hang({ skin: 'tan', hair: ['crop', 'black'], top: 'orange', bottom: 'denim', worn: [belt(of.amber)] }, 0, 126)
        .person(walker, lurch, 'south-east', -30, -6, 0.6)
        .person(nurse, lurch, 'south-west', 30, -6, 0.6)
        .person(INFECTED['zombie-vendor']![1], lurch, 'south', 0, -12, 0.6),
  ],
  death: [
    'night',
    0x4c4658,
    (s) =>
      s
        .thing(['scooter', 'slate', 'steel'], 24, 2, 32)
        .person(
          {
            build: 'long',
            skin: 'bone',
            hair: ['none', 'black'],
            hat: ['straw', 'sand', 'coal'],
            top: 'coal',
            sleeves: 1,
            hem: [0.95, 1.1, 'coal'],
            trousers: 0,
          },
          { ...walk(0.1), nod: 0.4 },
          'south-east',
          -12,
        )
        .thing(['herb', 'leaf', 'moss'], -38, -6, 16),
  ],
  temperance: [
    'dawn',
    WATER,
    (s) =>
      s
        .person(
          {
            build: 'woman',
            skin: 'fair',
            hair: ['long', 'black'],
            top: 'paper',
            sleeves: 0.8,
            hem: [0.95, 1, 'paper'],
            trousers: 0,
            worn: [belt(of.jade)],
          },
          HELD,
          'south',
          0,
        )
        .thing(['bottle', 'sky', 'coral'], -17, 48, 19)
        .thing(['vial', 'jade', 'wood'], 17, 36, 14)
        .line(-10, 58, 14, 48, 0x9fdcf0)
        .line(-10, 57, 14, 47, 0xe8fbff),
  ],
  devil: [
    'dusk',
    0x4a2f3a,
    (s) =>
      s
        .box(0, 0, 84, 120, 0x5f6b7b)
        .box(0, 6, 66, 106, 0x24212f)
        .thing(['coins', 'amber', 'lemon'], -24, -4, 26)
        .thing(['coins', 'lemon', 'amber'], 25, -4, 26)
        .person(
          {
            build: 'stout',
            skin: 'feverish',
            hair: ['ring', 'black'],
            top: 'brick',
            sleeves: 1,
            bottom: 'coal',
            worn: [belt(of.amber)],
          },
          { ...sit(0), arms: [limb(0.6, 0.9, 0), limb(0.6, 0.9, 0)] },
          'south',
          0,
          10,
        )
        .thing(['coins', 'amber', 'lemon'], 0, -12, 28)
        .line(-14, 8, -30, 0, 0x8793a3),
  ],
  tower: [
    'night',
    0x39354e,
    (s) => {
      // The tower is 140 high, and the wider ledge starts exactly there, so it closes off the top.
      s.box(0, 0, 42, 140, 0x6c6f86).box(0, 140, 50, 6, 0x8793a3);
      // Nine rows of three windows, from 10 to 130. A window is lit when x + y divides by 4, which
      // looks irregular but is fixed: 0, 40 is lit, and 0, 10 is dark. A negative sum such as -3
      // leaves a remainder that is not zero, so it counts as dark too.
      for (let y = 10; y < 132; y += 15)
        for (const x of [-13, 0, 13]) s.box(x, y, 7, 8, (x + y) % 4 ? 0x24283c : 0xf2b65f);
      // Corners of the lightning from top to bottom. The last one, at a height of 146, meets the
      // top of the ledge, which reaches from 140 to 146; a change to the tower's height has to be
      // made here as well.
      const bolt = [
        [34, 196],
        [14, 172],
        [24, 168],
        [4, 146],
      ] as const;
      // Four corners make three segments. Each is drawn three times, a pixel further to the right,
      // with white in the middle, which gives a bolt with a bright core.
      for (let k = 0; k < 3; k++)
        for (const d of [0, 1, 2])
          s.line(bolt[k]![0] + d, bolt[k]![1], bolt[k + 1]![0] + d, bolt[k + 1]![1], d === 1 ? 0xffffff : 0xf6d06a);
      // The rope starts on the roof at 24, 140 and reaches the ground at 34, 0. The two small
      // figures follow it in the chain and cover it where they overlap.
      s.line(24, 140, 34, 0, 0xcbb083)
        .person({ top: 'coral', bottom: 'denim' }, RAISED, 'north', 34, 66, 0.4)
        .person({ top: 'jade', bottom: 'slate' }, RAISED, 'north', 34, 24, 0.4);
    },
  ],
  star: [
    'night',
    WATER,
    (s) =>
      s
        .disc(10, 176, 7, 0xfff4c8, 4)
        .disc(-30, 150, 3, 0xdfe8ff, 4)
        .disc(34, 140, 3, 0xdfe8ff, 4)
        .disc(-14, 128, 2, 0xdfe8ff, 4)
        .person(
          { build: 'teen', skin: 'tan', hair: ['bob', 'black'], top: 'sky', hem: [0.7, 1, 'sky'], trousers: 0 },
          {
            ...STAND,
            lean: 0.5,
            legs: [limb(0.8, 1.3, 0.1), limb(0.6, 1.2, 0.1)],
            arms: [limb(0.9, 0.2, 0), limb(0.9, 0.2, 0)],
          },
          'south-east',
          -12,
        )
        .thing(['bucket', 'steel', 'silver'], 16, -4, 19),
  ],
  moon: [
    'night',
    WATER,
    (s) =>
      s
        .disc(0, 172, 19, 0xf3ead0)
        .disc(7, 176, 15, 0x1c2148)
        .thing(['herb', 'moss', 'umber'], -38, 10, 32)
        .thing(['herb', 'moss', 'umber'], 38, 10, 32)
        .animal('dog', -20, 'north-east', 1.2)
        .animal('bangkaew', 22, 'north-west', 1.2)
        .thing(['scales', 'coral', 'brick'], 0, -14, 13),
  ],
  sun: [
    'day',
    0xa39a86,
    (s) =>
      s
        .disc(0, 168, 17, 0xffe27a, 12)
        .line(-60, 66, 60, 70, 0x5f4536)
        .box(-34, 44, 17, 23, 0xf7f0df)
        .box(-12, 45, 19, 23, 0xf7f0df)
        .box(12, 46, 18, 23, 0xdfe9ee)
        .box(35, 47, 17, 23, 0xf7f0df)
        .person(
          { build: 'teen', skin: 'tan', top: 'coral', sleeves: 0, bottom: 'denim', trousers: 0.5 },
          { ...walk(0.2), arms: OPEN.arms },
          'south-east',
          -20,
          0,
          0.64,
        )
        .person(
          {
            build: 'teen',
            skin: 'brown',
            hair: ['ponytail', 'black'],
            top: 'amber',
            sleeves: 0,
            bottom: 'jade',
            trousers: 0.5,
          },
          { ...walk(0.7), arms: OPEN.arms },
          'south-west',
          20,
          -6,
          0.64,
        ),
  ],
  judgement: [
    'dawn',
    0x6c6478,
    (s) =>
      s
        .thing(['horn', 'amber', 'coral'], 0, 150, 32)
        .line(-34, 160, -46, 168, 0xf6d06a)
        .line(-34, 152, -48, 152, 0xf6d06a)
        .line(34, 166, 46, 174, 0xf6d06a)
        .line(34, 158, 48, 158, 0xf6d06a)
        .person({ build: 'old', hair: ['ring', 'white'], top: 'sky', bottom: 'slate' }, RAISED, 'south', -28, 0, 0.72)
        .person(
          { build: 'woman', hair: ['long', 'black'], top: 'rose', hem: [0.7, 1, 'rose'], trousers: 0 },
          OPEN,
          'south',
          0,
          -6,
          0.78,
        )
        .person({ skin: 'brown', top: 'jade', bottom: 'denim' }, RAISED, 'south', 28, 0, 0.72),
  ],
  world: [
    'day',
    0x7d8a76,
    (s) => {
      // Paths spread from one point on the ground. The ends lie on a flat ellipse, 70 wide to each
      // side but only 22 up and down, so that they seem to lie on the floor: the first ends at 70,
      // 4 and the third at 0, 26.
      for (let i = 0; i < 8; i++)
        s.line(0, 4, Math.cos((i / 8) * 6.283) * 70, 4 + Math.sin((i / 8) * 6.283) * 22, 0xece8db);
      // The smaller disc covers the larger except for a ring 6 pixels wide. The traveller comes
      // last and stands in front of both the globe and the paths.
      s.disc(0, 104, 34, 0x3f9a82)
        .disc(0, 104, 28, 0x6aa7c4)
        .person(
          {
            build: 'woman',
            skin: 'tan',
            hair: ['ponytail', 'chestnut'],
            top: 'coral',
            bottom: 'khaki',
            back: ['pack', 'olive'],
            worn: [belt(of.umber)],
            left: ['book', 'bone'],
          },
          chat(0.25),
          'south',
          0,
        );
    },
  ],
};

/** A card of the given size: the picture in a golden frame, and an empty plaque where the page writes its name. */
export function tarotCard(id: string, width: number, height: number): Raster {
  // Rounded up, so that the tripled card covers the whole width. A width of 200 gives 67 coarse
  // pixels, enough for 201, and the surplus is cut off at the end.
  const [w, h] = [Math.ceil(width / 3), Math.ceil(height / 3)];
  const card = raster(w, h);
  // Fills a whole rectangle, not an outline. The borders appear because each next call has a
  // larger inset and covers the middle of the one before, so the calls must go from the outside
  // in.
  const frame = (inset: number, color: number): void => fill(card, inset, inset, w - inset * 2, h - inset * 2, color);
  // From the edge inwards this leaves 1 pixel of ink, 2 of gold, 2 of dark violet and 1 of another
  // gold. The picture or the pattern then fills everything from an inset of 6.
  frame(0, INK);
  frame(1, GOLD[2]);
  frame(3, 0x1d1830);
  frame(5, GOLD[1]);
  // The frame takes 6 pixels on each side, and a further 18 rows at the bottom are kept for the
  // plaque. A card of 240 by 420 is 80 by 140 here, so its picture is 68 by 110.
  const [vw, vh] = [w - 12, h - 30];
  const tale = TALES[id];
  if (tale) {
    // The scene is a raster of its own with the size of the window. What a tale draws is therefore
    // placed relative to the picture, not to the card.
    const scene = new Scene(vw, vh, tale[0], id, tale[1]);
    tale[2](scene);
    // Covers the gold that the last frame call left in the middle. The picture hides most of this
    // again, and what stays visible below it is the plaque.
    fill(card, 6, 6, w - 12, h - 12, 0x1d1830);
    blit(card, scene.picture, 6, 6);
    // A gold line directly below the picture, which takes the first of the 18 rows and separates
    // the plaque.
    fill(card, 6, 6 + vh, vw, 1, GOLD[2]);
  } else {
    // Without a tale the pattern takes the full height inside the frame, so there is no plaque.
    fill(card, 6, 6, w - 12, h - 12, 0x3b2248);
    for (let y = 6; y < h - 6; y++)
      for (let x = 6; x < w - 6; x++) {
        // Positions along the two diagonals, repeating every 16 pixels. A remainder keeps the sign
        // of its number, so 1600, a multiple of 16, is added to stay positive without moving the
        // pattern: for x 6 and y 20, -14 becomes 1586 and leaves 2.
        const [a, b] = [(x + y) % 16, (x - y + 1600) % 16];
        // A zero on either diagonal draws a line, and together the lines form a lattice of
        // diamonds.
        if (a === 0 || b === 0) put(card, x, y, 0x7a4a73);
        // Both values are 8 halfway between the lines, so this sets a small gold dot in the middle
        // of each diamond.
        if (Math.abs(a - 8) + Math.abs(b - 8) < 3) put(card, x, y, GOLD[2]);
      }
    const sign = small(['lantern', 'amber', 'coral'], 32);
    // A dark field with an ink border of one pixel, 40 by 44, clears the pattern in the middle. It
    // must come before the lantern, which would otherwise be lost among the lines.
    fill(card, Math.round(w / 2) - 20, Math.round(h / 2) - 22, 40, 44, INK);
    fill(card, Math.round(w / 2) - 19, Math.round(h / 2) - 21, 38, 42, 0x1d1830);
    blit(card, sign, Math.round((w - sign.width) / 2), Math.round((h - sign.height) / 2));
  }
  // The studs on the corners reach from 3 to 6 pixels inwards, one pixel into the picture, so they
  // are drawn after it.
  for (const [x, y] of [
    [3, 3],
    [w - 7, 3],
    [3, h - 7],
    [w - 7, h - 7],
  ] as const) {
    fill(card, x, y, 4, 4, GOLD[3]);
    fill(card, x + 1, y + 1, 2, 2, 0xd9644f);
  }
  const whole = raster(width, height);
  // Each coarse pixel becomes a block of 3 by 3 with hard edges. Going over the target and not the
  // source gives exactly the wanted size, even when it does not divide by 3; the last column of a
  // width of 200 reads column 66.
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) put(whole, x, y, colorAt(card, Math.floor(x / 3), Math.floor(y / 3)));
  return whole;
}
