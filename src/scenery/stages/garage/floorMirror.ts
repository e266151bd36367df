/**
 * The showroom's floor is polished, and mirrors the back wall with its lamps. The wall is flat and nothing in it moves, so
 * one picture of it does for every frame: each point of the floor knows where the eye's ray would meet the wall.
 */
import {
  HalfFloatType,
  LinearMipmapLinearFilter,
  Material,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  OrthographicCamera,
  PlaneGeometry,
  WebGLRenderTarget,
} from 'three';
import { withFlatWorld } from '@/render/bend/worldBend';
import type { ShaderSource } from '@/render/marks';
import type { Studio3D } from '@/render/stage/Studio3D';
import { ADDED_LIGHT } from '../stageKit';

/** What the picture shows of the hall, in metres. */
const WALL = { left: -6, right: 41, top: 5, z: -4.1, from: -2.6 } as const;
const PICTURE = { width: 2048, height: 256 } as const;
const FLOOR = { y: 0.008, left: -12, right: 47, front: 8 } as const;

const VERTEX = /* glsl */ `#include <begin_vertex>
  vFloorAt = ( modelMatrix * vec4( position, 1.0 ) ).xyz;`;

/** Sharp at the foot of the wall, and ever softer upwards, as in lacquer over concrete. */
const FRAGMENT = /* glsl */ `
  vec3 eye = normalize( vFloorAt - cameraPosition );
  float way = ( WALL_Z - vFloorAt.z ) / min( eye.z, -0.01 );
  vec2 at = vec2( ( vFloorAt.x + way * eye.x - WALL_LEFT ) / WALL_WIDTH, - way * eye.y / WALL_TOP );
  float soft = 1.2 + 3.2 * at.y;
  vec3 mirrored = vec3( 0.0 );
  for ( int tap = -2; tap <= 2; tap++ ) {
    mirrored += 0.2 * textureLod( map, at + vec2( 0.0, 0.035 * float( tap ) * ( 0.3 + at.y ) ), soft ).rgb;
  }
  float glancing = pow( 1.0 + eye.y, 3.0 );
  float edges = ( 1.0 - smoothstep( 0.7, 1.0, at.y ) ) * smoothstep( 0.0, 0.04, at.x ) * smoothstep( 1.0, 0.96, at.x );
  diffuseColor.rgb *= mirrored * ( 0.08 + 0.92 * glancing ) * edges;`;

function mirrorWall(shader: ShaderSource): void {
  const numbers = { WALL_Z: WALL.z, WALL_LEFT: WALL.left, WALL_WIDTH: WALL.right - WALL.left, WALL_TOP: WALL.top };
  const defines = Object.entries(numbers).map(([name, value]) => `#define ${name} ${value.toFixed(3)}\n`);
  shader.vertexShader = `varying vec3 vFloorAt;\n${shader.vertexShader}`.replace('#include <begin_vertex>', VERTEX);
  shader.fragmentShader = `${defines.join('')}varying vec3 vFloorAt;\n${shader.fragmentShader}`.replace(
    '#include <map_fragment>',
    FRAGMENT,
  );
}

export class FloorMirror {
  private readonly picture = new WebGLRenderTarget(PICTURE.width, PICTURE.height, {
    type: HalfFloatType,
    generateMipmaps: true,
    minFilter: LinearMipmapLinearFilter,
  });
  private isTaken = false;

  constructor(
    private readonly stage: Studio3D,
    /** All that is mirrored. */
    private readonly hall: readonly Object3D[],
  ) {
    const { left, right, front, y } = FLOOR;
    const shape = new PlaneGeometry(right - left, front - WALL.z).rotateX(-Math.PI / 2);
    const { texture } = this.picture;
    // Disposing a target's texture frees nothing by itself.
    texture.addEventListener('dispose', () => this.picture.dispose());
    stage.renderer.domElement.addEventListener('webglcontextrestored', () => {
      this.isTaken = false;
    });
    const material = new MeshBasicMaterial({
      ...ADDED_LIGHT,
      map: stage.tex(texture),
    });
    material.onBeforeCompile = (shader, engine) => {
      Material.prototype.onBeforeCompile.call(material, shader, engine);
      mirrorWall(shader);
    };
    material.customProgramCacheKey = () => 'cv-floor-mirror';
    const floor = new Mesh(stage.geo(shape), stage.mat(material));
    floor.position.set((left + right) / 2, y, (front + WALL.z) / 2);
    stage.scene.add(floor);
  }

  /** Once, when the hall's shaders are there. True when the floor looks different now. */
  takePicture(): boolean {
    if (this.isTaken) return false;
    this.isTaken = true;
    const { scene, renderer } = this.stage;
    const camera = new OrthographicCamera(WALL.left, WALL.right, WALL.top, 0, 0, WALL.from - WALL.z + 1);
    camera.position.z = WALL.from;
    const others = scene.children.filter((node) => node instanceof Mesh && node.visible && !this.hall.includes(node));
    for (const node of others) node.visible = false;
    const before = renderer.getRenderTarget();
    renderer.setRenderTarget(this.picture);
    withFlatWorld(() => renderer.render(scene, camera));
    renderer.setRenderTarget(before);
    for (const node of others) node.visible = true;
    return true;
  }
}
