/** What a person may take into their hands or put over their head. All of it is there from the start, hidden. */
import {
  BoxGeometry,
  type BufferGeometry,
  ConeGeometry,
  CylinderGeometry,
  DoubleSide,
  Group,
  type Material,
  Mesh,
  type Object3D,
  PlaneGeometry,
  SphereGeometry,
  TorusGeometry,
} from 'three';
import { SIDES } from './body/figureOutline';
import type { FigureProps } from './FigureRig';
import { softBox } from './figureShapes';
import type { MatKit } from './MatKit';

type Place = readonly [x: number, y: number, z: number];

const QUARTER = Math.PI / 2;
const SLOT: Place = [0, -0.07, -0.03];
const BUBBLES = 4;

/**
 * The place is in the parent's own axes, so whatever hangs in the group follows the parent and can
 * be laid out around 0.
 */
function anchor(parent: Object3D, [x, y, z]: Place): Group {
  const group = new Group();
  group.position.set(x, y, z);
  parent.add(group);
  return group;
}

/**
 * The mesh is returned so that the caller can still stretch or mark it. three.js applies scale
 * first, then rotation, then position, so a later `scale.set` works along the shape's own axes,
 * before `turn`, and leaves `at` as it is.
 */
function put(to: Group, shape: BufferGeometry, look: Material, at: Place = [0, 0, 0], turn: Place = [0, 0, 0]): Mesh {
  const mesh = new Mesh(shape, look);
  mesh.position.set(...at);
  mesh.rotation.set(...turn);
  to.add(mesh);
  return mesh;
}

interface Paints {
  readonly kit: MatKit;
  readonly dark: Material;
  readonly accent: Material;
  readonly light: Material;
}

type Fill = (prop: Group, paints: Paints) => void;

const phone: Fill = (prop, { kit, dark }) => {
  put(prop, softBox(0.07, 0.14, 0.01), dark);
  // The case ends at z -0.005, so the screen at -0.0055 stands half a millimetre in front of it
  // and the two do not flicker. A plane faces +z by itself, hence the half turn.
  put(prop, new PlaneGeometry(0.06, 0.12), kit.flat(0xbfe8ff), [0, 0, -0.0055], [0, Math.PI, 0]);
};

const pastel: Fill = (prop, { kit }) => {
  const half = new SphereGeometry(0.05, 9, 5, 0, 2 * Math.PI, 0, QUARTER);
  // The stretch comes before the quarter turn: the half ball becomes 0.15 wide and 0.7 * 0.05 =
  // 0.035 high, and is then tipped so that this height points toward +z.
  put(prop, half, kit.std(0xd9a24e, { rough: 0.75, emi: 0.3 }), [0, 0, 0], [QUARTER, 0, 0]).scale.set(1.5, 0.7, 1);
};

const microphone: Fill = (prop, { kit, dark }) => {
  put(prop, new CylinderGeometry(0.012, 0.014, 0.1, 7), dark, [0, -0.02, 0]);
  // The ball spans y 0.01 to 0.07 and the handle -0.07 to 0.03, so they overlap and leave no gap.
  put(prop, new SphereGeometry(0.03, 8, 6), kit.std(0xb9bcc4, { rough: 0.4, metal: 0.4, emi: 0.3 }), [0, 0.04, 0]);
};

const drumstick: Fill = (prop, { kit }) => {
  put(prop, new CylinderGeometry(0.006, 0.006, 0.28, 5), kit.std(0xe0d3ae, { emi: 0.3 }), [0, -0.02, 0]);
};

const balloon: Fill = (prop, { accent, light }) => {
  put(prop, new SphereGeometry(0.085, 10, 8), accent, [0, 0.24, -0.01]).scale.set(0.92, 1.12, 0.92);
  put(prop, new CylinderGeometry(0.003, 0.003, 0.14, 4), light, [0, 0.07, -0.01], [0.1, 0, 0]);
};

const megaphone: Fill = (prop, { kit, dark }) => {
  const red = kit.std(0xc9382e, { rough: 0.5, emi: 0.3, side: DoubleSide });
  // The cone has no base, so its inside is seen and the red needs both sides. The turn brings the
  // tip toward +z and the open mouth to z -0.07 - 0.075 = -0.145.
  put(prop, new ConeGeometry(0.07, 0.15, 10, 1, true), red, [0, 0, -0.07], [QUARTER, 0, 0]);
  put(prop, new CylinderGeometry(0.022, 0.022, 0.06, 8), dark, [0, -0.02, 0.05], [QUARTER, 0, 0]);
};

/** The fish and the bubbles are marked for whoever makes them swim and rise. */
const fishbowl: Fill = (prop, { kit, accent, light }) => {
  const glass = kit.std(0xbfe8ff, { rough: 0.08, metal: 0.1, emi: 0.15, rim: 0.9 });
  glass.transparent = true;
  glass.opacity = 0.32;
  // Without depth writes, the glass cannot hide another see-through thing that is drawn after it.
  glass.depthWrite = false;
  put(prop, new SphereGeometry(0.17, 14, 10), glass, [0, 0.06, 0]);
  const fish = put(prop, new ConeGeometry(0.03, 0.07, 6), accent, [0.02, 0.06, 0.085], [0, 0, QUARTER]);
  fish.userData.fish = true;
  for (let nth = 0; nth < BUBBLES; nth++) {
    const at = [-0.03 + 0.02 * nth, -0.04 + 0.12 * nth, 0.051] as const;
    // The mark is the bubble's number and starts at 0, so test it against undefined; a plain truth
    // test would skip the first bubble.
    put(prop, new SphereGeometry(0.009, 6, 5), light, at).userData.bubble = nth;
  }
};

const robotHead: Fill = (prop, { kit }) => {
  // The sphere stops where 95% of its height is covered: acos(-0.9) is about 154 degrees. That
  // leaves a round opening at the bottom, about 0.074 in radius.
  const dome = new SphereGeometry(0.17, 12, 9, 0, 2 * Math.PI, 0, Math.acos(1 - 2 * 0.95));
  put(prop, dome, kit.std(0x9aa3b4, { rough: 0.3, metal: 0.6, emi: 0.3 }), [0, 0.05, 0]);
  put(prop, new BoxGeometry(0.289, 0.045, 0.03), kit.std(0x2a2d35, { emi: 0.2 }), [0, 0.03, -0.1394]);
  const glow = kit.flat(0x3fa9ff);
  for (const side of SIDES) put(prop, new SphereGeometry(0.02, 6, 5), glow, [side * 0.05, 0.03, -0.153]);
};

const bucket: Fill = (prop, { kit }) => {
  const tin = kit.std(0xaab3bd, { rough: 0.55, metal: 0.4, emi: 0.3, side: DoubleSide });
  put(prop, new CylinderGeometry(0.1785, 0.1445, 0.3, 12, 1, true), tin, [0, 0.02, 0]);
  const rim = new TorusGeometry(0.1785, 0.014, 5, 16);
  // A torus stands upright in the xy plane, so a quarter turn lays it flat. Its height is the top
  // edge of the wall, 0.02 + 0.3 / 2 = 0.17, and its radius is the wall's upper one; change them
  // together.
  put(prop, rim, kit.std(0x6b727c, { emi: 0.3 }), [0, 0.17, 0], [QUARTER, 0, 0]);
};

interface PropPlaces {
  readonly handL: Object3D;
  readonly handR: Object3D;
  readonly head: Object3D;
  /**
   * Measured upward from the head's joint, in the head's own axes.
   */
  readonly hairTop: number;
}

/**
 * The three common materials are made once and shared, so a change to one of them shows on each
 * prop that wears it. The slots and anchors become children of the given joints and move with
 * them.
 */
export function addProps(kit: MatKit, accentColor: number, places: PropPlaces): FigureProps {
  const paints: Paints = {
    kit,
    dark: kit.std(0x16171c, { rough: 0.35, emi: 0.15 }),
    accent: kit.std(accentColor, { rough: 0.3, emi: 0.35 }),
    light: kit.std(0xece8df, { emi: 0.3 }),
  };
  // Each prop gets its own group at the origin of its parent. Showing one does not hide its
  // neighbours, so whoever sets `visible` must also clear the prop that was there before.
  const hidden = (parent: Group, fill: Fill): Group => {
    const prop = anchor(parent, [0, 0, 0]);
    prop.visible = false;
    fill(prop, paints);
    return prop;
  };
  // Made before the result, because six props hang in this one slot and three on `voiceAnchor`.
  // Moving either moves all of its props together.
  const propSlotR = anchor(places.handR, SLOT);
  const voiceAnchor = anchor(places.head, [0, 0.1, 0]);
  return {
    propSlotR,
    propSlotL: anchor(places.handL, SLOT),
    phoneProp: hidden(propSlotR, phone),
    pastelProp: hidden(propSlotR, pastel),
    micProp: hidden(propSlotR, microphone),
    drumProp: hidden(propSlotR, drumstick),
    voiceProps: {
      helio: hidden(propSlotR, balloon),
      megafone: hidden(propSlotR, megaphone),
      aquario: hidden(voiceAnchor, fishbowl),
      robo: hidden(voiceAnchor, robotHead),
      caverna: hidden(voiceAnchor, bucket),
    },
    voiceAnchor,
    topAnchor: anchor(places.head, [0, places.hairTop + 0.04, -0.02]),
  };
}
