import { expect, test } from 'vitest';
import { importRenewable } from './renewableWasm';

interface Exports {
  memory: WebAssembly.Memory;
  grow(): void;
}

const PAGE = 65_536;
/** One page of memory, and a function that grows it by ten. */
const MODULE = Uint8Array.from(
  Buffer.from(
    '0061736d010000000108026000006000017f030302000105030100010725' +
      '03066d656d6f72790200115f5f7761736d5f63616c6c5f63746f7273000004' +
      '67726f7700010a0b0202000b0600410a40000b',
    'hex',
  ),
);

/** Holds on to its first instance for good. Another library starts while it loads. */
async function loadLibrary() {
  const other = await WebAssembly.instantiate(await WebAssembly.compile(MODULE));
  expect(other).toBeInstanceOf(WebAssembly.Instance);
  const ready = WebAssembly.instantiate(MODULE).then(({ instance }) => instance);
  return { ready };
}

test('a library works on in the memory of a fresh instance', async () => {
  const { instantiate } = WebAssembly;
  const { library, renew } = await importRenewable(loadLibrary, 'grow');
  expect(WebAssembly.instantiate).toBe(instantiate);
  const exports = (await library.ready).exports as unknown as Exports;
  exports.grow();
  expect(exports.memory.buffer.byteLength).toBe(11 * PAGE);
  await renew();
  expect(exports.memory.buffer.byteLength).toBe(PAGE);
  exports.grow();
  expect(exports.memory.buffer.byteLength).toBe(11 * PAGE);
});
