/** The little flag on the ghost's tail: a skull over crossed bones, waving on its own pole. */
import {
  CylinderGeometry,
  DoubleSide,
  Group,
  Mesh,
  MeshBasicMaterial,
  MeshStandardMaterial,
  PlaneGeometry,
} from 'three';
import { once } from '@/base/loading/once';
import { materialMarks } from '@/render/marks';
import { atlasTexture, makeCanvas } from '@/render/textures/canvasTextures';

/**
 * Builds a small flag: a pole, and a cloth plane whose canvas texture is painted in layers, later
 * shapes covering earlier ones. The cloth's vertex shader is patched to bend with a time uniform.
 * That uniform is the very `time` object handed back to the caller, so the flag moves only as the
 * caller changes `time.value`.
 */
const POLE = { radius: 0.012, height: 0.62, sides: 5, colour: '#14121a' } as const;
const CLOTH = { width: 0.34, height: 0.2, segments: 7, y: 0.52 } as const;
const INK = { cloth: '#15060a', hem: '#2c0d14', bone: '#e9e2d0' } as const;

/** Fixed at the pole, and wilder the further from it. */
const WAVE = /* glsl */ `#include <begin_vertex>
float swing = uv.x * uv.x * 0.16;
transformed.z += sin( 5.2 * uFlagTime + 6.0 * uv.x ) * swing;
transformed.y += sin( 3.1 * uFlagTime + 4.0 * uv.x ) * swing * 0.35;
`;

function disc(pen: CanvasRenderingContext2D, x: number, y: number, radius: number): void {
  pen.beginPath();
  pen.arc(x, y, radius, 0, 2 * Math.PI);
  pen.fill();
}

const fantasmaFlagTexture = once(() => {
  const [canvas, pen] = makeCanvas(64, 40);
  const paint = (colour: string, ...box: [number, number, number, number]) => {
    pen.fillStyle = colour;
    pen.fillRect(...box);
  };
  paint(INK.cloth, 0, 0, 64, 40);
  paint(INK.hem, 0, 0, 64, 6);
  paint(INK.hem, 0, 34, 64, 6);
  pen.fillStyle = INK.bone;
  disc(pen, 32, 16, 9);
  paint(INK.bone, 27, 20, 10, 6);
  // Eyes and nose are painted in the cloth's colour on top of the bone, so they must come after
  // the skull and the jaw.
  pen.fillStyle = INK.cloth;
  disc(pen, 28.5, 15, 2.3);
  disc(pen, 35.5, 15, 2.3);
  paint(INK.cloth, 31, 17, 2, 3);
  pen.strokeStyle = INK.bone;
  pen.lineWidth = 2.4;
  for (const [fromY, toY] of [
    [30, 12],
    [12, 30],
  ]) {
    // A new path for each bone; without it the second stroke would draw the first bone again.
    pen.beginPath();
    pen.moveTo(16, fromY);
    pen.lineTo(48, toY);
    pen.stroke();
  }
  return atlasTexture(canvas);
});

export interface GhostFlag {
  group: Group;
  /** In seconds. */
  time: { value: number };
}

export function makeFantasmaFlag(): GhostFlag {
  const time = { value: 0 };
  const pole = new Mesh(
    new CylinderGeometry(POLE.radius, POLE.radius, POLE.height, POLE.sides).translate(0, POLE.height / 2, 0),
    new MeshStandardMaterial({ color: POLE.colour, roughness: 0.6, metalness: 0.4 }),
  );
  // Shifted by half its width, the cloth has its `uv.x` = 0 edge on the pole's axis, where the
  // swing is 0. It spans y 0.42 to 0.62, level with the pole's top.
  const cloth = new Mesh(
    new PlaneGeometry(CLOTH.width, CLOTH.height, CLOTH.segments, 1).translate(CLOTH.width / 2, CLOTH.y, 0),
    new MeshBasicMaterial({ map: fantasmaFlagTexture(), side: DoubleSide }),
  );
  materialMarks(cloth.material).noBatch = true;
  cloth.material.onBeforeCompile = (shader) => {
    shader.uniforms.uFlagTime = time;
    // `WAVE` repeats the include that it replaces, because that chunk declares `transformed`.
    shader.vertexShader = `uniform float uFlagTime;\n${shader.vertexShader.replace('#include <begin_vertex>', WAVE)}`;
  };
  return { group: new Group().add(pole, cloth), time };
}
