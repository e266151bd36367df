/*
 * Builds one view of the scenery kits next to a piece of road and draws a single night frame of
 * it. The tier picks the stage and sets the detail switches. After that one chunk builder collects
 * the road and the chosen view's pieces, and its result goes into the stage's scene. The camera
 * comes from the same view entry as the pieces, so a view's framing and content belong together.
 * The draw calls and triangles returned are those of that one frame.
 */
import { once } from '@/base/loading/once';
import { seededRandom, withRandom } from '@/base/seededGenerators';
import { renderFrame } from '@/render/GameRenderer';
import type { RenderTier } from '@/render/pixelRatio';
import { WorldMaterials } from '@/road/chunk/WorldMaterials';
import { HIGHWAY_THEMES } from '@/road/route/highwayThemes';
import { loadBiomas3Parts } from '@/road/stretches/biomeModels';
import { ChunkBuilder, TIER } from '@/scenery/chunk/ChunkBuilder';
import { setFaintEmissiveOff } from '@/scenery/kit/faintEmissive';
import { sceneryKit } from '@/scenery/kit/SceneryKitMaterials';
import { setReliefEnabled } from '@/scenery/materials/relief';
import { setRoadDetailEnabled } from '@/scenery/materials/roadDetail';
import { setSkyTheme, updateSky } from '@/scenery/sky/SkyEnvironment';
import type { Scene } from '../../scene';
import { addKitRoad, KIT_VIEWS } from '../../scenery/kitViews';
import { nightStage } from '../../scenery/nightStage';

/**
 * Compared with each mesh's `lod` mark after the build; a mesh whose mark is not listed here stays
 * visible.
 */
const FAR_TIERS: readonly unknown[] = [TIER.between, TIER.far, TIER.notNear];
/**
 * Made on the first call and shared by the later ones, as the page is reused between pictures.
 */
const worldMaterials = once(() => new WorldMaterials(4, false));

export default {
  about: `The scenery kits beside a road: view (${Object.keys(KIT_VIEWS).join(', ')}), tier`,
  reusable: true,
  async show(params) {
    const tier = params.text<RenderTier>('tier', 'high');
    const name = params.text<keyof typeof KIT_VIEWS>('view', 'street');
    const view = KIT_VIEWS[name];
    const { renderer, env } = await nightStage(tier);
    await loadBiomas3Parts();
    // These switches take no stage or builder, so each call sets all three, on or off, and nothing
    // carries over from a picture at another tier.
    setRoadDetailEnabled(tier !== 'low');
    setReliefEnabled(tier !== 'low');
    setFaintEmissiveOff(tier === 'low');
    setSkyTheme(env, HIGHWAY_THEMES[0], true);
    updateSky(env, 0);

    const builder = new ChunkBuilder({ zStep: 48 });
    const materials = worldMaterials();
    addKitRoad(builder, materials, !['tunnel', 'bridge', 'snow'].includes(name));
    // The view's random choices are drawn from seed 1 on every call, which keeps two pictures of
    // the same view comparable.
    withRandom(seededRandom(1), () => view.build(builder, materials, sceneryKit(materials)));
    const pieces = builder.build();
    for (const mesh of pieces.children) mesh.visible = !FAR_TIERS.includes(mesh.userData.lod);
    renderer.scene.add(pieces);

    renderer.camera.position.set(...view.from);
    renderer.camera.lookAt(...view.toward);
    renderFrame(renderer);
    return { calls: renderer.frameInfo.calls, triangles: renderer.frameInfo.triangles };
  },
} satisfies Scene;
