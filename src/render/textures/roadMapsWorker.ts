/** Generates the asphalt beside the page, which meanwhile has a game to start. */
import { generateRoadMaps } from './roadMaps';

self.onmessage = ({ data: size }: MessageEvent<number>) => {
  const maps = generateRoadMaps(size);
  self.postMessage(maps, { transfer: maps.map(({ buffer }) => buffer) });
};
