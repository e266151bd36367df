/**
 * One of everything that may appear on the road later. Whoever prepares the layer compiles these with it, and since
 * they stay, hidden, so do their shaders.
 */
import { Group, Sprite } from 'three';
import { markSamples } from './crownsAndRings';
import { banTagMaterial, hammerMesh } from './items/banHammer';
import { GemItem } from './items/gemItems';
import { makeGift } from './items/giftRain';

export function warmSamples(): Group {
  const samples = new Group().add(
    ...markSamples(),
    new Sprite(banTagMaterial()),
    hammerMesh(),
    new GemItem(),
    makeGift(),
  );
  samples.name = 'live-samples';
  samples.visible = false;
  return samples;
}
