/*
 * Reads the pages, the screens' markup and the game's code as plain text and compares what one
 * side names with what the other provides: ids, buttons, field lengths, files and links. Nothing
 * is rendered, so the checks rest on how the code is written, and an id put together in an unusual
 * way goes unseen. The last test does build a script, to look at the words that come out.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { CODE_LENGTH } from '@/account/creator/creatorCode';
import { NICK_LENGTH, TITLE_LENGTH } from '@/account/nickname';
import { PASSWORD_LENGTH } from '@/account/password/passwordRule';
import { PRESET_NAME_LENGTH } from '@/garage/presets/savedLooks';
import { PRIVATE_ROOM, ROOM_CHAT, ROOM_PASSWORD } from '@/online/roomRules';
import { REPORT_TEXT } from '@/progress/roadmap/reportRules';
import { OLDEST_BROWSERS } from '../../src/shell/page/oldestBrowsers';
import { filesUnder, gameModules, ROOT } from '../projectFiles';
import { inlineScript, screensMarkup } from './pageMarkup';
import { PAGE_FILES } from './sitePages';

const read = (file: string): string => readFileSync(join(ROOT, file), 'utf8');
/**
 * Gives the first group of each match. The pattern needs the `g` flag, or `matchAll` throws.
 */
const found = (text: string, pattern: RegExp): string[] => [...text.matchAll(pattern)].map((match) => match[1]);

const ID = /\sid="([\w-]+)"/g;
const page = read('index.html') + screensMarkup();
/** The build writes the landing page's film into it. */
const otherPages = [...new Set([...readdirSync(ROOT), ...PAGE_FILES, 'scripts/build/landingPages.ts'])]
  .filter((file) => /\.(html|ts)$/.test(file) && file !== 'index.html')
  .map(read)
  .join('');
const lazyMarkup = filesUnder('src')
  .filter((file) => file.endsWith('.lazy.html'))
  .map(read)
  .join('');
const code = gameModules().map(read).join('\n');

/** A function that writes its first argument into markup as an id. Its body is what is indented under it. */
const ID_WRITER = /(?:function (\w+)|const (\w+) = )\(id: string\b(?:.|\n(?= ))*?\sid="\$\{id\}"/g;

function writtenIds(): Set<string> {
  // The name is in the first group for a `function` and in the second for a `const`.
  const writers = [...code.matchAll(ID_WRITER)].map((match) => match[1] ?? match[2]);
  const rowTables = gameModules().filter((file) => /^src\/(settings|account\/screen)\//.test(file));
  // Ids come from attributes, from assignments to `.id`, from the first argument of the writers
  // above, and from the `id` keys of tables. Those keys count in two folders only, as elsewhere
  // they may name other things.
  return new Set([
    ...found(page + otherPages + lazyMarkup + code, ID),
    ...found(code, /\.id = '([\w-]+)'/g),
    ...found(code, new RegExp(`\\b(?:${writers.join('|')})\\('([\\w-]+)'`, 'g')),
    ...found(rowTables.map(read).join('\n'), /\bid: '([\w-]+)'/g),
  ]);
}

/** Ids that are put together, with a fixed beginning and one word filled in. */
function composedIds(): RegExp[] {
  const templates = found(code, /\sid="([\w-]+\$\{\w+\}[\w-]*)"/g);
  // For example, `row-${name}` becomes `^row-\w+$`, which accepts `row-red` but not
  // `row-dark-red`, as `\w` takes no hyphen.
  return templates.map((template) => new RegExp(`^${template.replace(/\$\{\w+\}/, '\\w+')}$`));
}

test('every id that code or markup asks for exists', () => {
  const written = writtenIds();
  const composed = composedIds();
  const asked = new Set([
    ...found(code, /\b(?:elById|getElementById|onClick)(?:<\w+>)?\('([\w-]+)'/g),
    ...found(code, /\bquerySelector(?:All)?(?:<\w+>)?\('#([\w-]+)/g),
    ...found(page + lazyMarkup + code, /(?:<use href="#|aria-labelledby=")([\w-]+)"/g),
    ...found(code, /\bicon\('([\w-]+)'/g).map((name) => `i-${name}`),
  ]);
  const missing = [...asked].filter((id) => !written.has(id) && !composed.some((pattern) => pattern.test(id)));
  // A known id must be among those found, or a pattern that no longer matches anything would let
  // the test pass.
  expect(asked).toContain('hud-speed');
  expect(missing).toEqual([]);
});

test('the code knows every button of the first screens', () => {
  const buttons = found(page, /<button[^>]*\sid="([\w-]+)"/g);
  // The question about cookies hears its two together.
  const dead = buttons.filter((id) => !code.includes(`'${id}'`) && !id.startsWith('cookie-'));
  expect(buttons).toContain('btn-start');
  expect(dead).toEqual([]);
});

test('no two screens use the same id', () => {
  // `indexOf` gives the first place of an id, so what remains are its repeats.
  expect(found(page + lazyMarkup, ID).filter((id, index, ids) => ids.indexOf(id) !== index)).toEqual([]);
});

test.each([
  [NICK_LENGTH.max, ['acc-name', 'acc-delete-name', 'fr-name', 'mp-name', 'name']],
  [TITLE_LENGTH.letters, ['acc-title']],
  [PASSWORD_LENGTH.max, ['acc-pass', 'acc-pass2', 'acc-pw-new', 'acc-pw-new2', 'acc-export-pass']],
  [CODE_LENGTH.max, ['sheet-creator-code']],
  [PRESET_NAME_LENGTH, ['preset-name']],
  [PRIVATE_ROOM.longestName, ['priv-name']],
  [ROOM_PASSWORD.max, ['priv-pw', 'priv-jpw']],
  [ROOM_CHAT.letters, ['rc-input']],
  [REPORT_TEXT.most, ['fb-text', 'fb-repro']],
])('%i letters, as many as the rule allows, fit into the fields %j', (longest, ids) => {
  // The id must come before `maxlength` in the same tag, and the number must be exactly the
  // rule's. The main page is not searched, so a field listed here has to be in lazy markup or on
  // another page.
  const fitting = ids.filter((id) =>
    new RegExp(`id="${id}"[^>]* maxlength="${longest}"`).test(lazyMarkup + otherPages),
  );
  expect(fitting).toEqual(ids);
});

test('every file that the page names is served', () => {
  // Addresses under `/src/` are left out, as they name sources and not files of the `public`
  // folder.
  const files = found(page, /\s(?:src|href|content)="\/(?!src\/)([^"?]+)/g);
  expect(files).toContain('logo-corvena.webp');
  expect(files.filter((file) => !existsSync(join(ROOT, 'public', file)))).toEqual([]);
});

test('every page that the game or another page leads to is built', () => {
  const pages = found(page + lazyMarkup + otherPages + code, /["'][./]*([\w/-]+\.html)["'#]/g);
  // The card page is made by a plugin of its own, so it is added by hand.
  const built = [...PAGE_FILES, 'pagbank-card.html'];
  expect(pages).toContain('termos.html');
  // Leading dots and slashes are already cut off, so a relative link is compared with the end of a
  // built path.
  expect(pages.filter((file) => !built.some((path) => path.endsWith(file)))).toEqual([]);
});

test('the README names the oldest browsers', () => {
  const names = OLDEST_BROWSERS.map((name) => name.replace(/^[a-z]/, (first) => first.toUpperCase()));
  // A name like `chrome100` is looked for as `Chrome 100`: the space goes before the first digit
  // only.
  expect(names.filter((name) => !read('README.md').includes(name.replace(/(?=\d)/, ' ')))).toEqual([]);
});

test('the words for browsers that are too old are in a language that they know', async () => {
  const script = await inlineScript('src/shell/page/oldBrowser.es5.ts');
  // The build's target for this file is ES2015, which lets arrows, templates and `const` through,
  // so the source itself must avoid them. The search covers strings too: a text with the word
  // "class" would fail.
  expect(script).not.toMatch(/=>|`|\?[.?]|\b(const|let|class|async)\b/);
});
