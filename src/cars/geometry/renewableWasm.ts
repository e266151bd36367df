/**
 * The memory of a WebAssembly instance never shrinks: it stays as large as the largest piece of work was. This hands a
 * library an instance that can be exchanged for a fresh one, though the library itself keeps only the first.
 */
interface Renewable<Library> {
  library: Library;
  /** For when the library is at rest. */
  renew(): Promise<void>;
}

/** For a library that instantiates its module as soon as it is imported. `mark` is the name of one of its exports. */
export async function importRenewable<Library>(
  load: () => Promise<Library>,
  mark: string,
): Promise<Renewable<Library>> {
  const { instantiate } = WebAssembly;
  let renew = async (): Promise<void> => {};
  const instantiateRenewable = async (source: BufferSource, imports?: WebAssembly.Imports) => {
    const made: Partial<WebAssembly.WebAssemblyInstantiatedSource> = await instantiate(source, imports);
    const { module, instance } = made;
    // Others may instantiate theirs meanwhile, also from a module that is compiled already.
    if (!module || !instance || !(mark in instance.exports)) return made;
    let { exports } = instance;
    renew = async () => {
      // Where there is no room for another, the old one does.
      const fresh = await instantiate(module, imports).catch(() => null);
      if (!fresh) return;
      (fresh.exports.__wasm_call_ctors as () => void)();
      exports = fresh.exports;
    };
    return { module, instance: { exports: new Proxy({}, { get: (_, name: string) => exports[name] }) } };
  };
  Object.assign(WebAssembly, { instantiate: instantiateRenewable });
  try {
    return { library: await load(), renew: () => renew() };
  } finally {
    Object.assign(WebAssembly, { instantiate });
  }
}
