// Presses every button that a player can reach from where the page stands, and leaves each screen in every way there
// is. What a player would call broken becomes a finding.
import { menuOrTitleStands, type Player } from '../player';
import { ButtonMap, type KnownControl } from './ButtonMap';
import type { SeenControl } from './inPage/controls';
import type { Sight } from './inPage/probe';

/** As text, since the script runner would rewrite the import for Node. */
const LOAD_PROBE = `import('/scripts/browser/pressing/inPage/probe.ts')`;

const REST_MS = 2500;
/** By the first look a screen may still be on its way, or a lid not yet closed. */
const LATE = { looks: 3, everyMs: 500 } as const;
const PAD_B = 1;
/** After so many ways out the menu itself has nothing new. */
const MOST_RETREATS = 3;

/** The browser writes these down by itself: an answer that says no, and a server that is away. */
const NO_PROBLEM = /status of 4(00|01|03|09|29) .*\/api\/|ERR_(CONNECTION_REFUSED|FAILED)|WebSocket connection/;

const WAYS_OUT: Record<string, (player: Player) => Promise<void>> = {
  Escape: ({ page }) => page.keyboard.press('Escape'),
  'the back key': ({ page }) =>
    page.evaluate(() => void dispatchEvent(new KeyboardEvent('keydown', { key: 'GoBack', bubbles: true }))),
  'a pad': ({ page }) => page.evaluate((button) => window.probe.pressPad(button), PAD_B),
};

export class ButtonWalk {
  readonly map = new ButtonMap();
  private readonly told = new Set<string>();
  /** Screens and dialogs whose ways out have been tried. The menu has none, and over a race they lay the pause. */
  private readonly left = new Set(['section#menu', 'section#hud']);
  private sight: Sight = { controls: [], layers: [], effects: [], flaws: [] };

  /** @param tell hears of each finding once, with the press that brought it up */
  constructor(
    private readonly player: Player,
    private readonly tell: (finding: string, after: string) => void,
  ) {}

  /** Until nothing new can be reached, or the time is over. */
  async walk(forMs: number): Promise<void> {
    const endAt = Date.now() + forMs;
    await this.look('the start');
    for (let retreats = 0; Date.now() < endAt && retreats <= MOST_RETREATS; ) {
      // Before the walk goes elsewhere: a screen may still be coming in, or fill only once the server has answered.
      const isStuck = () => !this.map.next(this.sight.controls);
      if (!this.map.offersNew(this.sight.controls)) await this.lookWhile(isStuck, 'a while');
      const next = this.map.next(this.sight.controls);
      retreats = next ? 0 : retreats + 1;
      await (next ? this.press(next) : this.retreat(retreats >= MOST_RETREATS));
    }
  }

  private async press(control: KnownControl): Promise<void> {
    const { key, name, chosen } = control;
    const before = this.sight;
    if (!(await this.act(control))) {
      control.lost = true;
      return this.look(key);
    }
    control.presses++;
    const mustAct = control.kind === 'press' && !chosen;
    const nothing = () => this.sight.effects.length === 0 && sameLayers(this.sight, before);
    await this.lookWhile(() => mustAct && nothing(), key);
    if (mustAct && nothing()) this.find(`"${name}" does nothing in ${before.layers.at(-1)}`, key);
    control.leadsTo.clear();
    this.addWays(control);
    await this.tryWaysOut(control, before);
  }

  private addWays({ leadsTo }: KnownControl): void {
    for (const { key } of this.sight.controls) leadsTo.add(key);
  }

  /** Answers whether the control could be reached. An earlier press may be loading the page anew. */
  private async act({ key, kind }: SeenControl): Promise<boolean> {
    const { page } = this.player;
    const aim = await page.evaluate((key) => window.probe.aim(key), key).catch(() => null);
    if (aim?.covered) this.find(`lies under ${aim.covered}`, key);
    if (!aim || aim.covered) return false;
    if (kind === 'press') await this.player.pressAt(aim.x, aim.y);
    else await page.evaluate((key) => window.probe.set(key), key);
    return true;
  }

  /** Leaves what the press has opened in each way, and opens it anew. */
  private async tryWaysOut(opener: KnownControl, before: Sight): Promise<void> {
    const top = this.sight.layers.at(-1);
    if (!top || before.layers.includes(top) || this.left.has(top)) return;
    this.left.add(top);
    for (const [way, leave] of Object.entries(WAYS_OUT)) {
      const open = this.sight;
      await leave(this.player);
      await this.lookWhile(() => sameLayers(this.sight, open), `${way} in ${top}`);
      if (sameLayers(this.sight, open)) this.find(`${way} does not leave ${top}`, opener.key);
      else if (!sameLayers(this.sight, before) || !(await this.act(opener))) return;
      else await this.lookWhile(() => this.sight.layers.at(-1) !== top, opener.key);
      // The first time it may have been the late answer to an earlier press.
      if (this.sight.layers.at(-1) !== top) return;
      this.addWays(opener);
    }
  }

  /** Escape may lead in a circle, as from a race to its pause and back. */
  private async retreat(toMenu: boolean): Promise<void> {
    const before = this.sight;
    if (!toMenu) {
      await this.player.page.keyboard.press('Escape');
      await this.look('Escape');
      if (!sameLayers(this.sight, before)) return;
    }
    // The apps' title has no game behind it yet.
    await this.player.page.evaluate(() => window.game.commands?.toMenu());
    await this.look('the way to the menu');
  }

  /** Looks, and again as long as what is awaited has not come. */
  private async lookWhile(waiting: () => boolean, after: string): Promise<void> {
    await this.look(after);
    for (let looks = 0; waiting() && looks < LATE.looks; looks++) {
      await this.player.page.waitForTimeout(LATE.everyMs);
      await this.look(after);
    }
  }

  /** A press may also have loaded the page anew. */
  private async look(after: string): Promise<void> {
    const { page, problems } = this.player;
    const ready = async () => {
      await page.waitForFunction(menuOrTitleStands);
      await page.waitForFunction(LOAD_PROBE);
    };
    const see = () => page.evaluate((restMs) => window.probe.look(restMs), REST_MS);
    await ready();
    this.sight = await see().catch(() => ready().then(see));
    this.map.learn(this.sight.controls);
    for (const flaw of this.sight.flaws) this.find(flaw, after);
    for (const problem of problems.splice(0)) if (!NO_PROBLEM.test(problem)) this.find(problem, after);
  }

  private find(finding: string, after: string): void {
    const gist = finding.replace(/\d+/g, '0');
    if (!this.told.has(gist)) this.tell(finding, after);
    this.told.add(gist);
  }
}

const sameLayers = (one: Sight, other: Sight) => one.layers.join() === other.layers.join();
