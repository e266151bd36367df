/** What the film's opening puts beside the road: a speed camera, and three police cars waiting behind it. */
import {
  BoxGeometry,
  type BufferGeometry,
  Color,
  Group,
  Mesh,
  MeshBasicMaterial,
  MeshLambertMaterial,
  PlaneGeometry,
  type Texture,
} from 'three';
import { once } from '@/base/loading/once';
import { animateSiren } from '@/cars/traffic/policeSiren';
import { makeTrafficCar, type TrafficCar } from '@/cars/traffic/trafficCars';
import { atlasTexture, makeCanvas } from '@/render/textures/canvasTextures';
import { drawablesOf } from '@/render/warmup/sceneWalks';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import { FILM } from './filmScript';

/**
 * Builds the roadside props around a car that stays at z = 0, slides them past it and frees them
 * again. The radar is made anew by each buildProps and freed by disposeProps, while the police
 * cars are made once and shared between showings. After building, moveProps has to run for the
 * props to stand at their places along the road. fireLens changes the lens for the rest of that
 * showing.
 */
type RadarPart = Mesh<BufferGeometry, MeshBasicMaterial | MeshLambertMaterial>;

/**
 * The lens is also one of radarParts, so it is freed with them; it has its own field because
 * fireLens recolours it.
 */
export interface FilmProps {
  group: Group;
  police: readonly TrafficCar[];
  radar: Group;
  radarParts: readonly RadarPart[];
  lens: RadarPart;
}

const PARKED = { everyOtherOutM: 0.15, yaw: 0.16, moreYawEach: 0.05, sirenPhaseEach: 0.37 } as const;
const POST_X = ROAD_HALF_WIDTH + 3.6;
const LENS_FLASH = 3;
const SIGN_FONTS = '"Segoe UI", Roboto, Arial, sans-serif';

/** Traffic models are never disposed, so the same three wait for a player who repeats the tutorial. */
const parkedPolice = once(() =>
  FILM.policeAtM.map((_, index) => {
    const car = makeTrafficCar('police', 0);
    // The cars stand 0, 0.15 and 0 m further out and are turned by 0.16, 0.21 and 0.26 radians, so
    // the row is not perfectly even.
    car.group.position.x = FILM.policeX + PARKED.everyOtherOutM * (index % 2);
    car.group.rotation.y = PARKED.yaw + PARKED.moreYawEach * index;
    return car;
  }),
);

function paintSign(): Texture {
  const [canvas, context] = makeCanvas(256, 330);
  context.fillStyle = '#f2f2f2';
  context.fillRect(0, 0, 256, 330);
  context.strokeStyle = '#111';
  context.lineWidth = 8;
  // The 8 pixel stroke is centred on this rectangle and covers 2 to 10 pixels from the edge, so
  // none of it is cut off.
  context.strokeRect(6, 6, 244, 318);
  // The order matters: the smaller light disc covers the middle of the red one and leaves a ring
  // 22 pixels wide.
  for (const [colour, radius] of [
    ['#c81e1e', 92],
    ['#f2f2f2', 70],
  ] as const) {
    context.fillStyle = colour;
    context.beginPath();
    context.arc(128, 116, radius, 0, 2 * Math.PI);
    context.fill();
  }
  context.fillStyle = '#111';
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  context.font = `800 70px ${SIGN_FONTS}`;
  context.fillText('80', 128, 120);
  context.font = `800 44px ${SIGN_FONTS}`;
  context.fillText('RADAR', 128, 272);
  return atlasTexture(canvas);
}

function part(geometry: BufferGeometry, material: RadarPart['material'], x: number, y: number, z = 0): RadarPart {
  const mesh = new Mesh(geometry, material);
  mesh.position.set(x, y, z);
  return mesh;
}

export function buildProps(): FilmProps {
  const steel = new MeshLambertMaterial({ color: 0x5d636b });
  const glass = new MeshBasicMaterial({ color: new Color(0.9, 0.2, 0.15) });
  const face = new MeshBasicMaterial({ map: paintSign(), color: new Color(1.05, 1.05, 1.05) });
  // The housing is 0.8 deep, so its front is at z = 0.4; the lens sits 0.01 before it to avoid
  // flickering. Planes face +z, toward the oncoming car.
  const lens = part(new PlaneGeometry(0.42, 0.3), glass, POST_X - 2.1, 4.95, 0.41);
  lens.name = 'lens';
  const radarParts = [
    part(new BoxGeometry(0.22, 5.4, 0.22), steel, POST_X, 2.7),
    part(new BoxGeometry(2.4, 0.16, 0.16), steel, POST_X - 1.1, 5.3),
    part(new BoxGeometry(0.9, 0.6, 0.8), new MeshLambertMaterial({ color: 0x1c1f24 }), POST_X - 2.1, 4.95),
    part(new PlaneGeometry(1.7, 2.2), face, POST_X, 3, 0.14),
    lens,
  ];
  const radar = new Group().add(...radarParts);
  const police = parkedPolice();
  // Adding a cached car takes it out of the group of an earlier showing, as an object has one
  // parent.
  const group = new Group().add(radar, ...police.map((car) => car.group));
  group.name = 'tutorial-film';
  // Without culling they are drawn from the first frame on, so their buffers and textures are not
  // first uploaded when the camera turns to them.
  for (const drawable of drawablesOf(group)) drawable.frustumCulled = false;
  return { group, police, radar, radarParts, lens };
}

export function moveProps({ police, radar }: FilmProps, distance: number, clock: number): void {
  // At 0 m the radar is at z = -238, far ahead; at 238 m it is level with the car, and beyond that
  // it falls behind.
  radar.position.z = distance - FILM.radarAtM;
  for (let index = 0; index < police.length; index++) {
    const { group, siren } = police[index];
    group.position.z = distance - FILM.policeAtM[index];
    if (siren) animateSiren(siren, true, clock, PARKED.sirenPhaseEach * index);
  }
}

export function fireLens({ lens }: FilmProps): void {
  // The red is overwritten and not kept; the next showing gets a fresh material from buildProps.
  lens.material.color.setScalar(LENS_FLASH);
}

export function disposeProps({ group, radarParts }: FilmProps): void {
  group.removeFromParent();
  // Only the radar's parts are freed, since the police cars are used again. The shared steel is
  // disposed twice, which three.js tolerates.
  for (const { geometry, material } of radarParts) {
    geometry.dispose();
    material.map?.dispose();
    material.dispose();
  }
}
