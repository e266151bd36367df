/** The simplifier's package, and the address of the file that it came in, from which a worker can load it too. */
export { MeshoptSimplifier } from 'meshoptimizer/simplifier';
export const SIMPLIFIER_FILE = import.meta.url;
