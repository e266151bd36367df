/**
 * The oldest browsers that run the game. The build lowers scripts and style sheets to them. Whoever moves this line
 * moves the README's with it, and `lib` in tsconfig.json, by which the compiler refuses what these browsers lack.
 */
export const OLDEST_BROWSERS = ['chrome109', 'firefox128', 'safari16.4'];
