/** Where and when things happen in the film of the first run. Distances are along the road, times in real seconds. */
import { ROAD_HALF_WIDTH } from '@/track/tuning';

export const FILM = {
  lane: 2,
  radarAtM: 238,
  policeAtM: [250, 259, 268],
  policeX: ROAD_HALF_WIDTH + 1.6,
  sideCameraAtM: 292,

  slowFromM: 232,
  slowS: 3.6,
  slowFactor: 0.2,
  /** From "Fuja!" to the first lesson. */
  fleeS: 1.6,

  /** Of the closing: the cut from the portal to the helicopter, the fade to black, and the end. */
  portalS: 1.9,
  blackFromS: 3.2,
  exitS: 4.9,
} as const;
