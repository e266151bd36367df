// @vitest-environment happy-dom
import { existsSync, readFileSync } from 'node:fs';
import { gunzipSync } from 'node:zlib';
import { expect, test } from 'vitest';
import { readCarFile, VERTEX } from './carFile';
import { CARS, RIM_LIST } from './garageOptions';

const FOLDER = 'public/baixartiktok/3d';
const partsByCar: Record<string, Record<string, string[]>> = JSON.parse(
  readFileSync(`${FOLDER}/baixar-pecas.json`, 'utf8'),
);

function carFile(name: string) {
  const bytes = gunzipSync(readFileSync(`${FOLDER}/${name}.bin`));
  // Copied because a Node buffer may be a window into a larger one, while readCarFile() counts
  // from byte 0 of what it gets.
  return readCarFile(Uint8Array.from(bytes).buffer);
}

test.each(CARS.map(({ id }) => id))('every option of %s has a file that fits the car', (car) => {
  const body = carFile(car);
  // The order matters too: the triangle count below takes the first mesh for the body.
  expect(body.meshes.map(({ name }) => name)).toEqual(['body', 'calipers', 'wheelLeft', 'wheelRight']);
  const triangles = body.meshes[0].corners.length / 3;
  const options = Object.entries(partsByCar[car]).flatMap(([slot, ids]) =>
    ids.map((id) => `pecas/${car}-${slot}-${id}`),
  );
  const rims = RIM_LIST.filter(({ id }) => id !== 'stock').map(({ id }) => `rodas/${car}-${id}`);
  // Compares the list of absent files with an empty one, so that a failure names them. Stock rims
  // are left out above, since they come with the car's own file.
  expect([...options, ...rims].filter((name) => !existsSync(`${FOLDER}/${name}.bin`))).toEqual([]);
  for (const name of options) {
    const { meshes, replaces } = carFile(name);
    // The numbers count the body's triangles from 0, so the highest must stay below their count. A
    // part that replaces nothing yields -1 and passes.
    expect(Math.max(-1, ...replaces)).toBeLessThan(triangles);
    for (const { vertices, corners } of meshes) {
      const count = vertices.length / VERTEX.bytes;
      expect(corners.every((corner) => corner < count)).toBe(true);
    }
  }
});
