/**
 * A stage's glow. Only lamps bloom, however bright the rest is: the scene is drawn a second time, small, with all
 * else in black, and the blur of that is added to the picture.
 */
import {
  type Camera,
  Color,
  DoubleSide,
  HalfFloatType,
  Line,
  type Material,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  Points,
  type Scene,
  Vector2,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three';
import { EffectComposer } from 'three/addons/postprocessing/EffectComposer.js';
import { OutputPass } from 'three/addons/postprocessing/OutputPass.js';
import { RenderPass } from 'three/addons/postprocessing/RenderPass.js';
import { ShaderPass } from 'three/addons/postprocessing/ShaderPass.js';
import { UnrealBloomPass } from 'three/addons/postprocessing/UnrealBloomPass.js';
import { stageMarks } from './stageMarks';

/**
 * The glow's target has half the picture's pixel ratio: a 400 × 300 stage at ratio 2 is drawn at
 * 800 × 600, and its glow at 400 × 300.
 */
const BLOOM = { strength: 0.5, radius: 0.22, threshold: 0.12, resolution: 0.5 } as const;
const SCENE_SAMPLES = 4;

/**
 * The glow is added to the colour with 0 for alpha, so the picture keeps its own alpha.
 */
const MIX_SHADER = {
  uniforms: { baseTexture: { value: null }, bloomTexture: { value: null }, uK: { value: 1 } },
  vertexShader: /* glsl */ `
    varying vec2 vUv;
    void main() {
      vUv = uv;
      gl_Position = vec4( position.xy, 0.0, 1.0 );
    }`,
  fragmentShader: /* glsl */ `
    uniform sampler2D baseTexture;
    uniform sampler2D bloomTexture;
    uniform float uK;
    varying vec2 vUv;
    void main() {
      gl_FragColor = texture2D( baseTexture, vUv ) + vec4( uK * texture2D( bloomTexture, vUv ).rgb, 0.0 );
    }`,
};

/**
 * One see-through material in a list is enough. A map counts as well, since it may cut holes that
 * plain black would fill.
 */
function isSeeThrough(material: Material | Material[]): boolean {
  if (Array.isArray(material)) return material.some(isSeeThrough);
  return material.transparent || ('map' in material && material.map !== null);
}

/**
 * The mark `noBloom` outranks `bloom`, and a mesh with a list of materials doesn't glow whatever
 * its marks. Unmarked, a mesh glows if its material is an opaque MeshBasicMaterial without a map.
 */
function glows(mesh: Mesh): boolean {
  const { material } = mesh;
  const { bloom, noBloom } = stageMarks(mesh);
  if (Array.isArray(material) || noBloom) return false;
  return bloom === true || (material instanceof MeshBasicMaterial && !isSeeThrough(material));
}

export class StageBloom {
  strength: number = BLOOM.strength;
  /** Where the scene is drawn; a program compiled for any other target would be compiled again. */
  readonly sceneTarget: WebGLRenderTarget;
  readonly mixPass = new ShaderPass(MIX_SHADER, 'baseTexture');

  private readonly bloomC: EffectComposer;
  private readonly finalC: EffectComposer;
  private readonly bloomPass = new UnrealBloomPass(new Vector2(1, 1), BLOOM.strength, BLOOM.radius, BLOOM.threshold);
  /**
   * Both sides are drawn so that a mesh hides the lamps behind it from either side, and fog would
   * tint the black.
   */
  private readonly black = new MeshBasicMaterial({ color: 0x000000, side: DoubleSide, fog: false });
  private readonly bg = new Color(0x000000);
  /** What the bloom's pass has changed, to be put back. */
  private readonly saved = new Map<Mesh, Mesh['material']>();
  private readonly hidden: Object3D[] = [];

  constructor(
    private readonly renderer: WebGLRenderer,
    private readonly scene: Scene,
    camera: Camera,
  ) {
    this.bloomC = new EffectComposer(renderer);
    this.bloomC.renderToScreen = false;
    this.bloomC.addPass(new RenderPass(scene, camera));
    this.bloomC.addPass(this.bloomPass);

    // Two passes swap the composer's targets, so each frame finds the multisampled one in the same place.
    this.finalC = new EffectComposer(renderer, new WebGLRenderTarget(1, 1, { type: HalfFloatType }));
    this.sceneTarget = this.finalC.readBuffer;
    // The composer has already made its second target, so just the one that the scene is drawn
    // into pays for multisampling.
    this.sceneTarget.samples = SCENE_SAMPLES;
    for (const pass of [new RenderPass(scene, camera), this.mixPass, new OutputPass()]) this.finalC.addPass(pass);
  }

  /**
   * Needed before the first `render`, since the final targets start at 1 × 1.
   */
  setSize(width: number, height: number, pixelRatio: number): void {
    this.finalC.setPixelRatio(pixelRatio);
    this.finalC.setSize(width, height);
    this.bloomC.setPixelRatio(pixelRatio * BLOOM.resolution);
    this.bloomC.setSize(width, height);
  }

  /**
   * The glow comes first: it puts the scene's own materials back before the final composer draws
   * the same scene.
   */
  render(): void {
    this.renderGlow();
    this.mixPass.uniforms.bloomTexture.value = this.bloomC.readBuffer.texture;
    this.finalC.render();
  }

  /**
   * A composer frees its targets but not the passes added to it, so these are disposed one by one.
   */
  dispose(): void {
    for (const composer of [this.bloomC, this.finalC]) {
      for (const pass of composer.passes) pass.dispose();
      composer.dispose();
    }
    // The bloom pass forgets this one.
    this.bloomPass.materialHighPassFilter.dispose();
    this.black.dispose();
  }

  private renderGlow(): void {
    const { scene, saved, hidden } = this;
    const { shadowMap } = this.renderer;
    const { background } = scene;
    const { autoUpdate, needsUpdate } = shadowMap;
    this.bloomPass.strength = this.strength;
    scene.traverseVisible(this.darken);
    scene.background = this.bg;
    // The shadow map is held still, or it would be redrawn without the hidden objects and a
    // pending `needsUpdate` would be used up before the real picture.
    shadowMap.autoUpdate = shadowMap.needsUpdate = false;
    try {
      this.bloomC.render();
    } finally {
      shadowMap.autoUpdate = autoUpdate;
      shadowMap.needsUpdate = needsUpdate;
      scene.background = background;
      saved.forEach(giveMaterialBack);
      saved.clear();
      // Popping empties the list for the next frame and ends at undefined.
      for (let object = hidden.pop(); object; object = hidden.pop()) object.visible = true;
    }
  }

  /**
   * See-through meshes, points and lines are hidden, since in black they would cover lamps behind
   * them. A mesh marked `fade` turns black even while see-through. Groups and lights are left
   * alone: hiding a parent takes its children out of the draw.
   */
  private readonly darken = (object: Object3D): void => {
    if (object instanceof Mesh) {
      if (glows(object)) return;
      if (stageMarks(object).fade || !isSeeThrough(object.material)) {
        this.saved.set(object, object.material);
        object.material = this.black;
        return;
      }
    } else if (!(object instanceof Points || object instanceof Line)) return;
    object.visible = false;
    this.hidden.push(object);
  };
}

/**
 * Map.forEach passes the value before the key, hence the material first.
 */
function giveMaterialBack(material: Mesh['material'], mesh: Mesh): void {
  mesh.material = material;
}
