// The petrol station at the end of the weekly meet's sprint, as a driver comes up to it.
import { BoxGeometry, Mesh, MeshStandardMaterial } from 'three';
import { renderFrame } from '@/render/GameRenderer';
import { HIGHWAY_THEMES } from '@/road/route/highwayThemes';
import { setSkyTheme, updateSky } from '@/scenery/sky/SkyEnvironment';
import { PostinhoSet } from '@/scenery/venues/PostinhoSet';
import { postoFontsReady } from '@/scenery/venues/postoTextures';
import type { VenueTier } from '@/scenery/venues/VenueSet';
import { ROAD_HALF_WIDTH } from '@/track/tuning';
import type { Scene } from '../scene';
import { nightStage } from '../scenery/nightStage';

const ROAD_M = 800;

export default {
  about: 'The petrol station beside a finish line: before (metres to the line), tier (micro, low, mid, high), parked',
  reusable: true,
  async show(params) {
    const tier = params.text<VenueTier>('tier', 'high');
    // The venue and the renderer name their tiers differently: mid becomes medium, micro falls to
    // low, and low and high are the same in both.
    const { renderer, env } = await nightStage(tier === 'mid' ? 'medium' : tier === 'micro' ? 'low' : tier);
    await postoFontsReady();
    setSkyTheme(env, HIGHWAY_THEMES[0], true);
    updateSky(env, 0);

    const venue = new PostinhoSet(tier);
    // A positive before stands short of the line and a negative one past it. The default of −14
    // therefore frames the goal plus 14 m, with the line already behind.
    venue.frame(venue.goal - params.number('before', -14));
    const road = new Mesh(
      new BoxGeometry(2 * ROAD_HALF_WIDTH + 2.8, 0.1, ROAD_M),
      new MeshStandardMaterial({ color: 0x25272c }),
    );
    // The slab is 0.1 thick and centred on its origin, so lowering it by half puts its surface at
    // height 0, where the parked cars stand.
    road.position.y = -0.05;
    renderer.scene.add(road, ...venue.objects);
    if (params.flag('parked')) {
      // Raised by half its height of 1.3, so the box rests on the ground when its mesh is placed
      // at y 0. One geometry is shared by all the parked cars.
      const car = new BoxGeometry(1.9, 1.3, 4.5).translate(0, 0.65, 0);
      for (const { x, z, ry } of venue.slots) {
        const parked = new Mesh(car, new MeshStandardMaterial({ color: 0x55606f }));
        parked.position.set(x, 0, z);
        parked.rotation.y = ry;
        // Added to the yard and not to the scene, because the slots are used as positions within
        // the yard, so the cars follow it wherever it is placed.
        venue.yard.add(parked);
      }
    }
    renderer.camera.position.set(-2, 3.2, 6);
    renderer.camera.lookAt(17, 2.4, -34);
    renderFrame(renderer);
    const { calls, triangles } = renderer.frameInfo;
    // The road was made here and not by the venue, so it is taken out separately before the venue
    // is disposed of. The draw counts were read before that, from the picture with everything in
    // it.
    renderer.scene.remove(road);
    venue.dispose();
    return { calls, triangles };
  },
} satisfies Scene;
