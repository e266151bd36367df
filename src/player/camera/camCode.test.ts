import fc from 'fast-check';
import { expect, test } from 'vitest';
import { CAM_CODE_ALPHABET, encodeCamCode, parseCamCode } from './camCode';
import { CAM_CUSTOM_DEFAULT, CAM_CUSTOM_KEYS, type CamSetup, sanitizeCamCustom } from './customCam';

const anyCamera: fc.Arbitrary<CamSetup> = fc.record(
  {
    view: fc.constantFrom('far', 'near', 'bumper', 'pc'),
    style: fc.constantFrom('soft', 'normal', 'aggressive'),
    cam: fc
      .record(
        Object.fromEntries(
          CAM_CUSTOM_KEYS.map((field) => [field, fc.oneof(fc.integer({ min: -20, max: 20 }), fc.nat(220))]),
        ),
      )
      .map(sanitizeCamCustom),
  },
  { noNullPrototype: true },
);

test('any camera survives its code, however carelessly that is typed', () => {
  fc.assert(
    fc.property(anyCamera, (camera) => {
      const code = encodeCamCode(camera);
      const careless = ` ${code.toLowerCase().replaceAll('0', 'o').replaceAll('1', 'l').split('').join('. ')}`;
      expect([parseCamCode(code), parseCamCode(careless)]).toEqual([camera, camera]);
    }),
    { numRuns: 1000 },
  );
});

test('a code with one wrong character is refused', () => {
  fc.assert(
    fc.property(anyCamera, fc.integer({ min: 4, max: 10 }), (camera, place) => {
      const code = encodeCamCode(camera);
      const variants = [...CAM_CODE_ALPHABET].map((other) => code.slice(0, place) + other + code.slice(place + 1));
      expect(variants.filter(parseCamCode)).toEqual([code]);
    }),
  );
});

test('a code that has been shared keeps its meaning, and nothing else is a code', () => {
  expect(parseCamCode('YS1V96D')).toEqual({ view: 'far', style: 'normal', cam: CAM_CUSTOM_DEFAULT });
  for (const text of ['', 'CAM-YS1V96', 'CAM-YS1V96DD', 'CAM-US1V96D']) expect(parseCamCode(text), text).toBeNull();
  // Only about half of all numbers with a right check digit are cameras.
  const accepted = [...CAM_CODE_ALPHABET].flatMap((first) =>
    [...CAM_CODE_ALPHABET].filter((check) => parseCamCode(`${first}S1V96${check}`)),
  );
  expect(accepted.length).toBeLessThan(20);
});
