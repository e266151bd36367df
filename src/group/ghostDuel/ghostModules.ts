/** All of the ghost's duel that is downloaded together. */
export { FantasmaDemoDriver } from './FantasmaDemoDriver';
export { FantasmaDuel } from './FantasmaDuel';
export { duelOverlay } from './FantasmaUi';
