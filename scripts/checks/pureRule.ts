// The server shares the game's rules, and those must be pure: in Node, a rule that read the page's switches or its
// storage would not fail, but decide wrongly.
import { importsOf } from './imports';

const OF_THE_PAGE = /^(?:three(?:\/|$)|src\/shell\/|src\/base\/dom\/|src\/base\/storage$)/;

/** Every way by which the given modules load something of the page, directly or not, as a chain of imports. */
export function impureImports(modules: readonly string[], read: (file: string) => string): string[] {
  const chains = new Map(modules.map((file) => [file, file]));
  const violations: string[] = [];
  for (const [file, chain] of chains) {
    for (const { target, kind, isPackage } of importsOf(file, read(file))) {
      if (kind === 'type') continue;
      if (OF_THE_PAGE.test(target)) violations.push(`The server loads ${target}: ${chain}`);
      else if (!isPackage && !chains.has(`${target}.ts`)) chains.set(`${target}.ts`, `${chain} → ${target}.ts`);
    }
  }
  return violations;
}
