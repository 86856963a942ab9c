/*
 * Draws the mascot's pictures, some taken over as finished drawings and others composed from a
 * pose. For a composed one, the definitions and the body are cut out of the finished figure, then
 * a common outline, a new face and new arms are laid around and over them. Objects in his hands
 * come last, so they cover the hands unless they bring their own fingers. The two moon pictures
 * share one frame and one moon, and the second adds the sleeping figure.
 */
import { type Art, art, finished, lit, put, sticker } from '../kit/kit.ts';

/** A pose of Pencilo. His body stays the same, only face and arms change. */
interface Pose {
  /** Both arms, from the shoulders. */
  arms: string;
  /**
   * Path data of short strokes at the ends of the arms, in the same coordinates as the arms.
   */
  fingers: string;
  /**
   * Centres of discs with radius 12. They get no outline of their own, so they have to lie where
   * the outlines of arms and fingers surround them.
   */
  palms: [x: number, y: number][];
  /**
   * Markup drawn over the cheeks and the whites of the eyes, but below the arms.
   */
  face: string;
}

/**
 * Moves the pupils while the whites stay in place, so the offsets must be small. With dy = -7 the
 * top of a pupil is at 140 - 7 - 14 = 119, exactly the top of the white at 139 - 20.
 */
const eyes = (dx: number, dy: number) =>
  `<g transform="translate(${dx} ${dy})"><ellipse cx="101" cy="140" rx="11.5" ry="14" fill="#2A1B5E"/><ellipse cx="140" cy="140" rx="11.5" ry="14" fill="#2A1B5E"/><g fill="#fff"><circle cx="105" cy="134" r="4.6"/><circle cx="144" cy="134" r="4.6"/><circle cx="97" cy="146" r="2.2" opacity=".8"/><circle cx="136" cy="146" r="2.2" opacity=".8"/></g></g>`;
/**
 * Takes path data for both brows in the picture's coordinates, not relative to the eyes.
 */
const brows = (d: string) =>
  `<path fill="none" stroke="#C96A0A" stroke-width="5" stroke-linecap="round" d="${d}"/>`;

/**
 * Depends on the structure of the finished drawing: a `defs` element, a group whose id ends in
 * "body", and ids that end in "p-shape" and "p-cheek". If one is absent, the access to the match
 * throws.
 */
function pencilo({ arms, fingers, palms, face }: Pose, held = ''): Art {
  const whole = finished('pencilo');
  const defs = /<defs>.*?<\/defs>/s.exec(whole.body)![0];
  // The match ends at the first closing tag, so the body group must not contain another group.
  const body = /<g id="[^"]*body">.*?<\/g>/s.exec(whole.body)![0];
  // The id is read from the drawing because other text may precede the known ending. The copied
  // definitions keep their ids, so the references still find them.
  const shape = /id="([^"]*p-shape)"/.exec(defs)![1];
  const cheek = /id="([^"]*p-cheek)"/.exec(defs)![1];
  // The widths give an even rim of 9 units: 18 / 2 around the body, (34 - 16) / 2 around the arms
  // and (30 - 12) / 2 around the fingers. Fill and stroke colours are left to the surrounding
  // group, which lets the same markup serve as shadow and as white rim.
  const outline = `<use href="#${shape}" stroke-width="18"/><g fill="none"><path d="${arms}" stroke-width="34"/><path d="${fingers}" stroke-width="30"/></g>`;
  // The order is the depth: shadow and rim of the whole figure first, then body, cheeks, eyes and
  // face, then arms and palms. If the arms had their rim drawn with them, it would cut a white
  // line across the body.
  return art(
    240,
    300,
    `${defs}<g stroke-linejoin="round" stroke-linecap="round"><g fill="#15123A" stroke="#15123A" opacity=".38" transform="translate(0 8)">${outline}</g><g fill="#fff" stroke="#fff">${outline}</g></g>${body}` +
      `<g fill="url(#${cheek})"><ellipse cx="87" cy="166" rx="15" ry="11"/><ellipse cx="153" cy="166" rx="15" ry="11"/></g><g fill="#fff"><ellipse cx="100" cy="139" rx="17" ry="20"/><ellipse cx="141" cy="139" rx="17" ry="20"/></g>${face}` +
      `<g fill="none" stroke-linecap="round" stroke-linejoin="round"><path stroke="#F79A1C" stroke-width="16" d="${arms}"/><path stroke="#FFC12A" stroke-width="12" d="${fingers}"/></g>` +
      `<g fill="#FFC12A">${palms.map(([x, y]) => `<circle cx="${x}" cy="${y}" r="12"/>`).join('')}</g>${held}`,
  );
}

const laughs =
  '<path fill="#8C1F4E" d="M105 165c10 4 21 4 31 0 2 0 3 2 3 4-2 12-10 19-18 19s-17-7-19-19c0-2 1-4 3-4Z"/><path fill="#FF6F9C" d="M109 181c7-6 17-6 24 0-3 4-7 7-12 7s-9-3-12-7Z"/>';

/**
 * Covers one eye with a larger copy, whose white is 26 wide from the centre instead of 17. The
 * yellow strokes at the end are the fingers around the handle, and must follow it to appear in
 * front.
 */
const lens =
  '<path d="M178 160 212 186" stroke="#15123A" stroke-opacity=".3" stroke-width="26" stroke-linecap="round" transform="translate(0 6)"/><path d="M178 160 216 190" stroke="#fff" stroke-width="27" stroke-linecap="round"/><circle cx="147" cy="137" r="44" fill="#fff"/><path d="M178 160 216 190" stroke="#8C5BF0" stroke-width="15" stroke-linecap="round"/><circle cx="147" cy="137" r="37" fill="#BFE3FF" stroke="#5A3FC0" stroke-width="9"/><ellipse cx="146" cy="138" rx="26" ry="28" fill="#fff"/><ellipse cx="149" cy="141" rx="17" ry="20" fill="#2A1B5E"/><circle cx="156" cy="132" r="7" fill="#fff"/><circle cx="143" cy="150" r="3.4" fill="#fff" opacity=".8"/><path d="M121 122q5-11 16-14" fill="none" stroke="#fff" stroke-width="6" stroke-linecap="round" opacity=".9"/><path d="M196 152 214 166M191 160 208 175M202 146 218 157" stroke="#FFC12A" stroke-width="12" stroke-linecap="round"/>';

/**
 * The lids have the same centres as the whites of the eyes and are one unit larger each way, 18 by
 * 21 over 17 by 20, so nothing white shows around them.
 */
const sleeper = () =>
  pencilo({
    arms: 'M84 176C66 190 74 206 98 206M156 176C174 190 166 206 142 206',
    fingers: 'M100 206l8 0M140 206l-8 0',
    palms: [
      [104, 206],
      [137, 206],
    ],
    face: `${brows('M88 111q8-7 17-3M134 107q9-4 17 3')}<g fill="none" stroke-linecap="round" stroke-width="5.5"><path stroke="#8C1F4E" d="M113 174q8 7 17 0"/></g><ellipse cx="100" cy="139" rx="18" ry="21" fill="#FFD23C"/><ellipse cx="141" cy="139" rx="18" ry="21" fill="#FFC32C"/><path fill="none" stroke="#2A1B5E" stroke-width="5.5" stroke-linecap="round" d="M87 142q13 11 26 0M128 142q13 11 26 0"/>`,
  });

const crescent =
  'M212 44C120 70 92 190 160 262 222 326 330 306 366 226 330 262 262 262 224 214 184 164 184 96 212 44Z';

/**
 * The frame starts at 88, 6 instead of the origin, so all that is drawn in it uses the coordinates
 * of the crescent's path.
 */
const moonPlace = { x: 88, y: 6, width: 300, height: 318 };
/**
 * Shadow and rim use the same path as the paint. Their stroke of 14 shows 7 units beyond the edge,
 * and the paint hides the inner half.
 */
const moon = () =>
  `<g stroke-linejoin="round" stroke-width="14"><path d="${crescent}" fill="#15123A" stroke="#15123A" opacity=".4" transform="translate(0 8)"/><path d="${crescent}" fill="#fff" stroke="#fff"/></g><path d="${crescent}" fill="${lit('#FFFBE6', '#FFD27A')}"/>` +
  '<g fill="#F0B75A" opacity=".45"><circle cx="152" cy="196" r="12"/><circle cx="196" cy="264" r="15"/><circle cx="154" cy="150" r="6"/><circle cx="256" cy="284" r="8"/></g>';

export const penciloPoses = {
  pencilo: () => finished('pencilo'),
  pencilo_waits: () => finished('pencilo-waits'),
  /** His hands are a separate picture, which lies above the edge that they hold. */
  pencilo_listens: () => finished('pencilo-listens'),
  pencilo_hands: () => finished('pencilo-hands'),
  sad_pencil: () => finished('pencilo-sad'),
  // The popcorn covers the end of the left arm, hence one palm and the extra strokes after the
  // sticker, which bring the gripping fingers back in front of it.
  pencilo_cinema: () =>
    pencilo(
      {
        arms: 'M84 172C62 176 52 196 62 214M156 172C178 170 194 156 200 134',
        fingers: 'M203 122 190 106M203 120 205 98M204 122 219 108M202 126 219 128M198 128h5',
        palms: [[202, 126]],
        face: eyes(0, -7) + brows('M88 106q8-7 17-3M134 102q9-4 17 3') + laughs,
      },
      `${put(sticker('popcorn'), 70, 220, 104, { tilt: -8 })}<path fill="none" stroke="#FFC12A" stroke-width="13" stroke-linecap="round" d="M88 226 99 222M90 238 102 235M91 250 102 248"/>`,
    ),
  // The pupils move by 2 each way, but the lens hides one of them behind its own enlarged eye.
  pencilo_seeks: () =>
    pencilo(
      {
        arms: 'M84 172C60 178 50 196 56 216M156 176C184 184 206 176 208 158',
        fingers: 'M56 218l0 6M208 156l0 4',
        palms: [
          [57, 222],
          [208, 160],
        ],
        face: `${eyes(2, 2) + brows('M86 108q8-7 17-3M136 98q10-6 20 2')}<ellipse cx="121" cy="175" rx="9" ry="10" fill="#8C1F4E"/><path fill="#FF6F9C" d="M114 180q7-5 14 0-3 5-7 5t-7-5Z"/>`,
      },
      lens,
    ),
  /** In the same frame as `quiet_moon`, so that one picture can replace the other when Pencilo leaves. */
  moon: () => ({ ...moonPlace, body: moon() }),
  // The sleeper comes after the moon and so lies on it; the white strokes above him are the signs
  // of sleep.
  quiet_moon: () => ({
    ...moonPlace,
    body:
      moon() +
      put(sleeper(), 268, 136, 187, { tilt: 14 }) +
      '<g fill="none" stroke="#fff" stroke-linecap="round" stroke-linejoin="round"><path stroke-width="8" d="M330 60h20l-20 24h20"/><path stroke-width="6" opacity=".75" d="M362 28h14l-14 17h14"/></g>',
  }),
};
