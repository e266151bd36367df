// Workers shape geometry and draw nothing, so they get the 3D library without its renderer.
import type { Plugin } from 'vite';

export function withoutRenderer(): Plugin {
  return {
    name: 'corvena:without-renderer',
    enforce: 'pre',
    resolveId(id, importer) {
      return id === 'three' ? this.resolve('three/src/Three.Core.js', importer) : null;
    },
  };
}
