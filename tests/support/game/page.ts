/** Puts the game's real markup on the page of a test that runs under happy-dom. */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

const ROOT = join(import.meta.dirname, '../../..');
const read = (file: string): string => readFileSync(join(ROOT, file), 'utf8');

export function installPage(): void {
  const screens = readdirSync(join(ROOT, 'src'), { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.html') && !file.endsWith('.lazy.html'))
    .map((file) => read(`src/${file}`));
  const [, body] = read('index.html').split(/<\/?body>/);
  document.body.innerHTML = body.replace('<!-- screens -->', () => screens.join(''));
}
