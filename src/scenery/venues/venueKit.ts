/** Everything that a meet needs of its venues, downloaded in one piece on first use. */

export { PostinhoSet } from './PostinhoSet';
export { PitCams, type PitView } from './pit/PitCams';
export { PitCrowd, type PitEntry } from './pit/PitCrowd';
export { ZeroFireworks } from './pit/ZeroFireworks';
export { postoFontsReady } from './postoTextures';
export { CircuitSet } from './tracks/CircuitSet';
export { DragSet } from './tracks/DragSet';
export { CIRCUIT_EDGE, type VenueSet } from './VenueSet';
