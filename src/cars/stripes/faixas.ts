/**
 * A car's stripes. They are no picture on the paint but thin coloured geometry that hugs the body, so that they stay
 * sharp at any size; all layers are one mesh, which the garage can repaint without rebuilding the car.
 */
import { type BufferGeometry, Float32BufferAttribute, Group, Mesh, type Object3D } from 'three';
import { clamp } from '@/base/maths';
import { Overlay } from '@/cars/decals/Overlay';
import type { StripeSurface } from '@/cars/decals/paintSurfaces';
import type { StripeFields } from '@/cars/look/carLook';
import { readStripes, type StripeSet, stripeCode } from '@/cars/look/stripes';
import { speck } from '@/cars/thumbs/shaderSamples';
import {
  acquireFaixasText,
  type BannerText,
  blankLetteringMaterial,
  releaseFaixasText,
  stripeMaterial,
} from './bannerText';
import { FaixasMesher } from './FaixasMesher';
import { paintGalho, paintRaio, paintRespingo, paintTraco } from './painters/artPainters';
import { paintBanner, paintNumero, paintSol } from './painters/emblemPainters';
import { paintDiagonal, paintDupla, paintLateral, paintRasgada } from './painters/linePainters';
import { paintingSurfaces } from './paintingSurfaces';
import { LayerPaint } from './stripePrimitives';

const PAINTERS: Readonly<Record<string, (paint: LayerPaint, lettered: boolean) => void>> = {
  a: paintDupla,
  b: paintLateral,
  c: paintRasgada,
  d: paintSol,
  e: paintTraco,
  f: paintDiagonal,
  g: paintNumero,
  h: paintBanner,
  i: paintGalho,
  j: paintRespingo,
  k: paintRaio,
};

export class StripeHandle extends Overlay {
  /** Equal keys draw the same; empty without stripes. */
  key = '';
  text: BannerText | null = null;

  constructor(readonly surf: StripeSurface) {
    super('faixas');
  }

  protected release(): void {
    releaseFaixasText(this.text);
    this.text = null;
  }
}

function stripeKey(stripes: StripeSet | null): string {
  return stripes ? [...stripes.layers.map(stripeCode), stripes.text].join('|') : '';
}

/** A painter that fails loses the rest of its own layer, and no more. */
function buildFaixasGeometry(
  stripes: StripeSet | null,
  body: StripeSurface,
): { geometry: BufferGeometry; text: BannerText | null } {
  const { layers, text } = stripes ?? { layers: [], text: '' };
  const mesher = new FaixasMesher(clamp(body.detail, 1, 2));
  const surfaces = paintingSurfaces(body);
  layers.forEach((layer, order) => {
    try {
      PAINTERS[layer.m](new LayerPaint(mesher, layer, surfaces, order), text !== '');
    } catch (error) {
      console.warn('[faixas]', stripeCode(layer), error);
    }
    mesher.layerEnd();
  });
  return { geometry: mesher.toGeometry(), text: mesher.lettered ? acquireFaixasText(text) : null };
}

function applyFaixas(handle: StripeHandle, stripes: StripeSet | null): void {
  const { geometry, text } = buildFaixasGeometry(stripes, handle.surf);
  // Only now, so that a text which stays keeps its texture.
  releaseFaixasText(handle.text);
  handle.text = text;
  handle.key = stripeKey(stripes);
  handle.mesh.visible = handle.install(geometry, text ? [stripeMaterial, text.mat] : [stripeMaterial]);
}

export function createFaixas(body: Object3D, look: StripeFields, surf: StripeSurface): StripeHandle | undefined {
  const stripes = readStripes(look);
  if (!stripes) return undefined;
  const handle = new StripeHandle(surf);
  applyFaixas(handle, stripes);
  body.add(handle.holder);
  return handle;
}

export function updateFaixas(handle: StripeHandle, look: StripeFields): void {
  const stripes = readStripes(look);
  if (!handle.dead && stripeKey(stripes) !== handle.key) applyFaixas(handle, stripes);
}

export function faixasWarmGroup(): Group {
  const geometry = speck().setAttribute('color', new Float32BufferAttribute(new Array(9).fill(1), 3));
  return new Group().add(new Mesh(geometry, stripeMaterial), new Mesh(geometry, blankLetteringMaterial()));
}
