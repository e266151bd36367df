// Feeds the post chain a broken pixel and a smaller resolution, and compares the pictures with sound ones.
import { Color, Mesh, PlaneGeometry, ShaderMaterial } from 'three';
import { renderFrame } from '@/render/GameRenderer';
import { resizeRenderer, setRatio } from '@/render/renderQuality';
import { differentPixels, probeRenderer, readPicture } from './probeRenderer';

/**
 * Draws a flat wall with a bright lamp and one pixel of settable colour through the bloom, and
 * counts how many pixels change when that pixel turns invalid, or merely bluer. Then it halves the
 * resolution and compares the picture with one drawn after the capacity is reset.
 */
export function checkPost() {
  const renderer = probeRenderer({ bloom: true });
  const uniforms = { uSpeck: { value: new Color(0.3, 0.2, 0.1) } };
  const wall = new ShaderMaterial({
    uniforms,
    vertexShader: 'varying vec2 vUv; void main() { vUv = uv; gl_Position = vec4( position, 1.0 ); }',
    fragmentShader: /* glsl */ `
      uniform vec3 uSpeck;
      varying vec2 vUv;
      void main() {
        bool lamp = distance( vUv, vec2( 0.7, 0.7 ) ) < 0.05;
        gl_FragColor = vec4( floor( gl_FragCoord.xy ) == vec2( 12.0 ) ? uSpeck : lamp ? vec3( 8.0 ) : vec3( 0.3, 0.2, 0.1 ), 1.0 );
      }`,
  });
  renderer.scene.add(new Mesh(new PlaneGeometry(2, 2), wall));
  const picture = (): Uint8Array => {
    renderFrame(renderer);
    return readPicture(renderer);
  };

  // The speck still has the wall's own colour here.
  const sound = picture();
  const specks = [
    new Color(0.3, Number.NaN, 0.1),
    new Color(Number.POSITIVE_INFINITY, -5, 900),
    new Color(0.3, 0.2, 0.6),
  ];
  const [oneChannel, allChannels, validSpeck] = specks.map((speck) => {
    // The last, valid speck stays set, so both half-size pictures below contain it.
    uniforms.uSpeck.value = speck;
    return differentPixels(sound, picture());
  });

  setRatio(renderer, 0.5);
  const inCorner = picture();
  // Must be read before the reset and the resize that follow.
  const keptWidth = renderer.post?.target.width;
  renderer.post?.resetCapacity();
  resizeRenderer(renderer, renderer.width, renderer.height);
  return { oneChannel, allChannels, validSpeck, keptWidth, cornerDiffers: differentPixels(inCorner, picture()) };
}
