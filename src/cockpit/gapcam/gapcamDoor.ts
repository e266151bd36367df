/** The door to the pole camera. Only `gapcamLoader` opens it, since most cars wear none. */

export { collectGapTargets, GapcamView } from './GapcamView';
export {
  fitGapcam,
  gapcamOf,
  gapcamWarmMeshes,
  loadGapcamParts,
  measureForGapcam,
  setGapcamLod,
  shareGapcamMap,
  swingGapcam,
} from './gapcamFit';
export { gapcamPose } from './gapcamPose';
export { puffGapcam } from './gapcamThemes';
