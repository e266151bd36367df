// What the player's car and its camera cost in one step.
import { CameraRig, updateRig } from '@/player/camera/CameraRig';
import { updateCar } from '@/player/carPhysics';
import { DriftModel } from '@/player/drift/DriftModel';
import { objectsPerCall } from '../../../tests/support/allocations';
import { carAt } from '../../../tests/support/driving';
import { type Measure, percentile, timeEach } from '../figure';

const STEPS = 20_000;
/**
 * At 60 steps a second the car steers to one side for 1.5 s.
 */
const STEPS_PER_SWERVE = 90;

/**
 * Each call builds a car and a rig of its own, and the returned step drives them on from where the
 * last step left them. The two tyre variants therefore never share state.
 */
function slalom(tyreModel: boolean): (index: number) => void {
  const car = carAt(50, { driftTyres: tyreModel, walls: true });
  const rig = new CameraRig(2);
  const input = { steer: 0, brake: false, boost: true };
  car.drift2 = tyreModel ? new DriftModel() : null;
  car.rules.infiniteBoost = true;
  return (index) => {
    // Steps 0 to 89 steer to -1, steps 90 to 179 to 1, and step 180 starts again at -1.
    input.steer = Math.floor(index / STEPS_PER_SWERVE) % 2 ? 1 : -1;
    // The car moves first, so that the camera follows its position of this step.
    updateCar(car, 1 / 60, input, 50, true);
    updateRig(rig, 1 / 60, car, 1);
  };
}

export default (async () => [
  { name: 'car and camera, street tyres', value: percentile(timeEach(STEPS, slalom(false)), 0.5), unit: 'ms/step' },
  { name: 'car and camera, tyre model', value: percentile(timeEach(STEPS, slalom(true)), 0.5), unit: 'ms/step' },
  { name: 'objects made by car and camera', value: await objectsPerCall(slalom(true)), unit: '/step', budget: 0.5 },
]) satisfies Measure;
