// The tournaments, from the list to the podium. They need `account=Ana`. The other drivers are scripted, but the room,
// its phases and the live view are the back end's own, so these walks take as long as a start does.
import { HOUR_MS } from '@/base/durations';
import type { Player } from '../../../scripts/browser/player';
import type { Studio } from '../../../scripts/browser/studio';
import type { Walks } from '../../../scripts/browser/walks';
import type { BodyOf } from '../../../server/api';
import { TestContender } from '../../../server/testing/TestContender';
import { meet, nameOf } from '../../people/company';

const NAMES = [
  'Beto',
  'Caio Longo Nome',
  'WWWWWWWWWWWWWWWW',
  'Duda Rocha',
  'Eva',
  'Fabinho 011',
  'Gil',
  'Hugo',
  'Iara',
];
const IDLE = { speed: 0, crashesAtM: 0 } as const;
const USUAL = { max: 16, pub: true, car: 'cars:jdm', pw: '' } as const;
const CFG = {
  mode: 'finish',
  goal: 3000,
  traffic: 'muito',
  police: 'sem',
  heli: false,
  sky: 'lua',
  biome: 'com',
} as const;

type NewTournament = BodyOf<'POST /api/torneios/criar'>;

async function makeTournament(studio: Studio, owner: string, title: string, more: Partial<NewTournament>) {
  const creator = await meet(studio, owner);
  await studio.backEnd.admin('role', owner, 'influencer');
  const { t } = await creator.ok('POST /api/torneios/criar', { ...USUAL, title, cfg: CFG, ...more });
  return t.id;
}

/** So many others sign up, and are in the room from now on. */
async function fill(studio: Studio, id: string, count: number): Promise<void> {
  for (const [index, name] of NAMES.slice(0, count).entries()) {
    const driver = await meet(studio, name);
    await driver.ok('POST /api/torneios/entrar', { id, dev: `device0000${index}` });
    new TestContender(studio.backEnd, driver, id, { speed: 38 + 3 * index, crashesAtM: 700 + 400 * index });
  }
}

async function open({ page, press }: Player): Promise<void> {
  await press('#btn-multiplayer', '#mp-tn');
  await page.waitForSelector('#tn-body:not(:has(.m-skel))');
}

const isMade = new WeakSet<Studio>();

const list = async (player: Player, studio: Studio) => {
  if (!isMade.has(studio)) {
    isMade.add(studio);
    await makeTournament(studio, 'Casimiro', 'Copa da Madrugada', { at: Date.now() + 3 * HOUR_MS });
    await makeTournament(studio, 'Casimiro', 'Grande Prêmio Marginal Sem Freio 2026', {
      at: Date.now() + 60 * HOUR_MS,
      pw: 'noite47',
    });
    await fill(studio, await makeTournament(studio, 'Nina Turbo', 'Só os Brabos', { now: true, max: 64 }), 7);
  }
  await open(player);
  await player.page.waitForSelector('.tn-card');
};

let rooms = 0;

/** The player waits in a room with others. Each room has a creator of its own, who could not make many in a week. */
const room = async (player: Player, studio: Studio) => {
  const { page, press } = player;
  const owner = `Criador ${++rooms}`;
  const id = await makeTournament(studio, owner, 'Sala da Noite', { now: true });
  await fill(studio, id, 5);
  await open(player);
  await press(`#tn-t-${id}`, '#tn-inscrever', '#tn-sala');
  await page.waitForSelector('.tn-names li:nth-child(6)');
  return { id, owner };
};

/** What the relay would say of the room once a phase is over, and of the end. */
const hear = (player: Player, message: object) =>
  player.page.evaluate((message) => void window.game.screens.tournaments.ui.onMsg(message as never), message);

export default {
  list,
  async detail(player, studio) {
    await list(player, studio);
    await player.press('.tn-card:has(.way)');
    await player.page.waitForSelector('#tn-inscrever');
  },
  async form(player, studio) {
    await studio.backEnd.admin('role', await nameOf(player), 'influencer');
    await open(player);
    await player.press('#tn-criar');
    await player.page.waitForSelector('#tn-submit');
  },
  room,
  async phaseEnd(player, studio) {
    await room(player, studio);
    const me = { vivo: true, place: 2 };
    const sala = {
      title: 'Sala da Noite',
      owner: 'Criador',
      cfg: CFG,
      total: 3,
      st: 'intervalo',
      cuts: [5, 3],
      fase: 1,
    };
    await hear(player, { t: 'tn', ev: 'sala', ...sala, next: Date.now() + 48_000, me, names: [], list: [] });
    const reasons = ['finish', 'finish', 'crash', 'busted', 'run', 'caiu', 'tempo', 'left', 'crash'];
    const top = NAMES.map((name, index) => ({ place: index + 1, name, d: 3000 - 137 * index, reason: reasons[index] }));
    await hear(player, { t: 'tn', ev: 'fase', fase: 1, total: 3, passa: 5, n: 9, top });
  },
  async podium(player, studio) {
    await room(player, studio);
    const podium = NAMES.slice(0, 5).map((name, index) => ({ place: index + 1, name }));
    await hear(player, { t: 'tn', ev: 'fim', podium });
  },
  /** A phase among ghosts; worth a GPU. */
  async ghosts(player, studio) {
    const { id, owner } = await room(player, studio);
    new TestContender(studio.backEnd, await meet(studio, owner), id, IDLE).send({ t: 'tn', act: 'start' });
    await player.page.waitForFunction(() => window.game.state === 'running' && window.game.run.raceTime > 2);
  },
  /** The player's own tournament, from the form to the live view. */
  async tv(player, studio) {
    const { page, press } = player;
    await studio.backEnd.admin('role', await nameOf(player), 'influencer');
    await open(player);
    await press('#tn-criar');
    await page.fill('[name="title"]', 'Torneio da Ana');
    await page.check('[value="agora"]', { force: true });
    await press('#tn-submit', '#tn-sala');
    await page.waitForSelector('.tn-clock');
    const id = await page.evaluate(() => window.game.mp.tn?.id ?? '');
    await fill(studio, id, 9);
    await press('#tn-comecar:not(:disabled)');
    await page.waitForSelector('.tn-order li:nth-child(9):not(.hidden)');
    await page.waitForTimeout(12_000);
    await press('#tn-prox');
  },
} satisfies Walks;
