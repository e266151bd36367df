// Finds a Chromium for the browser tests and the pictures, and installs one when the machine has none.
import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import { chromium } from 'playwright-core';

const COMMAND_NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome'];
const USUAL_PLACES = [
  '/usr/bin/chromium',
  '/snap/bin/chromium',
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
  'C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe',
];

/**
 * The order of the names outranks that of the folders: the first name is sought in all of PATH
 * before the second gets a turn.
 */
export function findCommand(...names: string[]): string | undefined {
  const folders = (process.env.PATH ?? '').split(delimiter);
  return names.flatMap((name) => folders.map((folder) => join(folder, name))).find((path) => existsSync(path));
}

function installedChromium(): string | undefined {
  // Playwright's own place comes last; a browser that `installChromium` fetches through npx is
  // found there.
  return findCommand(...COMMAND_NAMES) ?? [...USUAL_PLACES, chromium.executablePath()].find((path) => existsSync(path));
}

function succeeds(command: string): boolean {
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  // Both output streams of the command go to stderr, which keeps stdout free for the calling
  // script. A command killed by a signal has a null status and counts as failed.
  return spawnSync(command, { shell: true, env, stdio: ['ignore', 2, 2] }).status === 0;
}

export function installFromDebian(...packages: string[]): boolean {
  // Windows has no `getuid`, so the comparison is false there.
  const canUseApt = process.getuid?.() === 0 && existsSync('/etc/debian_version');
  return canUseApt && succeeds(`apt-get update -qq && apt-get install -y -qq ${packages.join(' ')}`);
}

function installChromium(): void {
  console.error('No Chromium found: installing one…');
  if (!installFromDebian('chromium')) succeeds('npx playwright-core install chromium');
}

export function findChromium(): string {
  const chosen = process.env.CHROMIUM;
  // Taken as it is, without a look at whether the file exists.
  if (chosen) return chosen;
  if (!installedChromium()) installChromium();
  // Looks again, since the installation reports neither a path nor its failure.
  const path = installedChromium();
  if (!path) throw new Error('No Chromium could be found or installed: install one and set CHROMIUM to its path.');
  return path;
}
