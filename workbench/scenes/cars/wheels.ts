/*
 * Draws one mounted wheel for each rim style in a grid seen straight on, and reports the average
 * number of triangles in a wheel. The stage with its lights and baked environment is made for the
 * first picture and kept for later ones. Each picture therefore adds its own wheels, renders, and
 * takes them off again.
 */
import { Color, DirectionalLight, HemisphereLight, OrthographicCamera, Scene as Stage } from 'three';
import { RIM_STYLES } from '@/cars/cosmetics/wheels';
import { loadSimplifier } from '@/cars/geometry/meshSimplifier';
import { wheelTierOptions } from '@/cars/wheels/wheelPieces';
import { bakeShowroomEnv } from '@/render/surfaces/envMaps';
import { mountedWheel } from '../../pictures/wheelPictures';
import type { Scene } from '../../scene';
import { plainRenderer } from '../../stage';

const COLUMNS = 5;
const PITCH = 0.8;
const TYRES = ['street', 'semislick', 'slick', 'drift'];
const RIM_COLORS = [0xc9ced6, 0xc9a24a, 0x5a5f68];

let stage: Stage | undefined;

function openStage(): Stage {
  const opened = new Stage();
  opened.background = new Color(0x2a2e38);
  opened.environment = bakeShowroomEnv(plainRenderer());
  const key = new DirectionalLight(0xffffff, 1.6);
  key.position.set(-2, 4, 3);
  return opened.add(key, new HemisphereLight(0xdfe6ff, 0x30303a, 1.2));
}

export default {
  about: 'Every rim style: tier (high, mid, low, micro), side (1, -1), rimSize 0-4, turn (radians)',
  reusable: true,
  async show(params) {
    await loadSimplifier();
    // Baking the environment is done once, and the same stage serves each later picture.
    stage ??= openStage();
    const tier = params.text('tier', 'high');
    const common = { radius: 0.34, width: 0.27, caliper: true, rimSize: params.number('rimSize', 2) };
    const wheels = RIM_STYLES.map(({ id: style }, i) => {
      // Tyres and colours cycle separately, by four and by three, so a pair comes back only after
      // twelve wheels. Wheel 5 gets a semislick tyre and the third colour.
      const look = { style, spokes: style === 'multi' ? 6 : 5, tire: TYRES[i % 4], rimHex: RIM_COLORS[i % 3] };
      const options = { ...common, ...look, ...wheelTierOptions(tier, tier, true) };
      const wheel = mountedWheel(options, params.number('side', 1), params.number('turn', 0.4));
      // Columns are centred on x = 0 and the second row on y = 0: wheel 7 is in column 2 of row 1
      // and sits in the middle. The camera's height of three pitches shows three rows, so a wheel
      // past the fifteenth would lie below the picture.
      wheel.position.set(PITCH * ((i % COLUMNS) - (COLUMNS - 1) / 2), PITCH * (1 - Math.floor(i / COLUMNS)), -2);
      return wheel;
    });

    const halfHeight = 1.5 * PITCH;
    const halfWidth = (halfHeight * innerWidth) / innerHeight;
    stage.add(...wheels);
    plainRenderer().render(stage, new OrthographicCamera(-halfWidth, halfWidth, halfHeight, -halfHeight));
    // Without this the next picture would draw the old wheels among its own.
    stage.remove(...wheels);
    return { trianglesPerWheel: Math.round(plainRenderer().info.render.triangles / wheels.length) };
  },
} satisfies Scene;
