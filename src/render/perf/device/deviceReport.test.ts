// @vitest-environment happy-dom
import { expect, it, vi } from 'vitest';
import { installErrorCapture, recentErrors, recordError } from '@/shell/errorRing';
import { collectDeviceReport } from './deviceReport';
import { deviceReportRows } from './deviceReportRows';

/**
 * The desktop part of the agent is left out because the model is looked for only between "Android
 * 14; " and " Build" or ")".
 */
const android = (model: string) => `Mozilla/5.0 (Linux; Android 14; ${model}) AppleWebKit/537.36 (KHTML, like Gecko)`;

it('keeps the last ten errors, merges only repeats in a row, and drops every query', () => {
  installErrorCapture();
  // Five calls leave three entries: the first two "A" merge into one with n 2, the "A" after "B"
  // starts anew, and the empty message leaves none.
  for (const message of ['A', 'A', 'B', 'A', '']) recordError(message);
  const address = 'https://corvena.test/a.js?token=secret#x';
  recordError(`failed:  ${address} twice`, `failed: ${address} twice\n  at load (${address}:1:2)`);
  // The reason is a bare number with neither message nor stack, so the entry gets the general text
  // and an empty `s`.
  window.dispatchEvent(Object.assign(new Event('unhandledrejection'), { reason: 7 }));
  expect(recentErrors().map(({ m, s, n }) => [m, s, n])).toEqual([
    ['A', '', 2],
    ['B', '', 1],
    ['A', '', 1],
    ['failed: https://corvena.test/a.js twice', 'at load (https://corvena.test/a.js)', 1],
    ['Promessa recusada', '', 1],
  ]);
  // Five entries and six new ones make eleven, so the oldest, "A" with its count of 2, falls out
  // and "B" comes first.
  for (let extra = 0; extra < 6; extra++) recordError(`E${extra}`);
  expect([recentErrors().length, recentErrors()[0].m]).toEqual([10, 'B']);
});

// An empty hint falls back to the user agent, where "K" counts as no model; a filled hint wins
// over the agent.
it.each([
  { agent: android('SM-A546E Build/UP1A'), hinted: '', model: 'SM-A546E (Galaxy A54)' },
  { agent: android('K'), hinted: '', model: undefined },
  { agent: android('K'), hinted: 'moto g54', model: 'moto g54' },
])('names the model $model', async ({ agent, hinted, model }) => {
  const userAgentData = { mobile: true, getHighEntropyValues: async () => ({ model: hinted }) };
  vi.stubGlobal('navigator', { userAgent: agent, userAgentData });
  const report = await collectDeviceReport();
  expect([report.plat, report.model]).toEqual(['android-web', model]);
});

it('answers although the hints hang and the game is broken', async () => {
  // This promise never settles, so the report can be finished only by the time limit on the hints.
  const userAgentData = { mobile: false, platform: 'Linux', getHighEntropyValues: () => new Promise(() => {}) };
  const connection = { type: 'cellular', effectiveType: '3g', saveData: true };
  vi.stubGlobal('navigator', { userAgent: 'X', userAgentData, connection, hardwareConcurrency: 8 });
  // Throws when it is called, which must cost the report just the game's own rows.
  const broken = () => JSON.parse('{');
  const rows = deviceReportRows(await collectDeviceReport({ extra: broken, gl: broken }));
  expect(Object.fromEntries(rows)).toMatchObject({
    Sistema: 'Linux',
    'Memória / núcleos': '? / 8',
    Conexão: 'cellular (3g) · economia de dados',
  });
  expect(rows.map(([label]) => label)).not.toContain('Gráficos');
  expect(rows.at(-1)?.[0]).toBe('Últimos erros do jogo');
});
