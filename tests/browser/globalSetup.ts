// Makes sure that there are browsers before the first test starts, so that an installation counts against no test, and
// bundles the pages that all tests share.
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { TestProject } from 'vitest/node';
import { bundleSite } from '../../scripts/browser/bundledSite';
import { findChromium } from '../../scripts/browser/findChromium';
import { installWebkit } from '../../scripts/browser/webkit/webkitBrowser';

declare module 'vitest' {
  interface ProvidedContext {
    siteFolder: string;
  }
}

export async function setup({ provide }: TestProject): Promise<() => void> {
  findChromium();
  installWebkit();
  const folder = mkdtempSync(join(tmpdir(), 'corvena-site-'));
  await bundleSite(folder);
  provide('siteFolder', folder);
  return () => rmSync(folder, { recursive: true });
}
