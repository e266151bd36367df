/** Announces who has joined the squad, one at a time. Some drivers are announced in style. */
import { profile } from '@/account/api/company/social';
import { playerNameHtml } from '@/account/tags/playerName';
import { html, setHtml } from '@/base/dom/html';
import { nextFrame, sleep } from '@/base/frames';
import type { Game } from '@/core/Game';
import { tr, trHtml } from '@/shell/text/texts';
import type { PartyMember } from '../../party/link/PartyClient';

/**
 * Members pass through a queue. `show` adds one and starts `run` if it is idle, and `run` hands
 * them in turn to `announce`, which waits for the level, fills the one element they all share and
 * keeps it up for a fixed time. At most that is 1200 + 3200 + 380 ms, so about 4.8 seconds for
 * each member.
 */
const MS = { level: 1200, shown: 3200, leaves: 380 } as const;
const SPARKS = 6;

type Style = 'chall' | 'staff' | 'gt' | 'gm' | 'inf' | 'pro';

/** The best of what the driver has. */
export function joinStyle({ tags = [], gt }: Pick<PartyMember, 'tags' | 'gt'>): Style | null {
  const has = (...ids: string[]) => ids.some((id) => tags.includes(id));
  // The order is the rank, and the first match wins: a driver with both `influencer` and `rkg1`
  // gets `gm`.
  if (has('rkc1')) return 'chall';
  if (has('ceo', 'admin')) return 'staff';
  if (gt || has('gt', 'verif')) return 'gt';
  if (has('rkg1')) return 'gm';
  if (has('influencer')) return 'inf';
  return has('pros1') ? 'pro' : null;
}

export class JoinBanner {
  private readonly banner = document.createElement('div');
  private readonly queue: PartyMember[] = [];
  private isRunning = false;

  constructor(
    private readonly game: Game,
    parent: Element,
  ) {
    this.banner.className = 'sq-joined';
    this.banner.role = 'status';
    parent.append(this.banner);
  }

  show(member: PartyMember): void {
    // The member on display stays at the head of the queue until `run` shifts it, so a repeated
    // call for the same id is dropped during the announcement too.
    if (this.queue.some(({ id }) => id === member.id)) return;
    this.queue.push(member);
    if (!this.isRunning) void this.run();
  }

  private async run(): Promise<void> {
    this.isRunning = true;
    for (let member = this.queue[0]; member; member = this.queue[0]) {
      await this.announce(member);
      this.queue.shift();
    }
    this.isRunning = false;
  }

  private async announce(member: PartyMember): Promise<void> {
    const { banner } = this;
    const level = member.guest ? null : await this.levelOf(member.name);
    const style = joinStyle(member);
    const below = member.guest
      ? tr('soc.party.guest')
      : level !== null && trHtml('soc.squad.joinedLevel', { n: html`<b>${level}</b>` });
    const sparks = style
      ? Array.from({ length: SPARKS }, () => html`<i class="sq-spark" aria-hidden="true"></i>`)
      : false;
    setHtml(
      banner,
      html`${sparks}<span class="kicker">${tr('soc.squad.joined')}${style && ` · ${tr(`soc.squad.fx.${style}`)}`}</span>
        <b>${playerNameHtml(member.name, member)}</b>${below && html`<small>${below}</small>`}`,
    );
    banner.classList.toggle('is-star', style !== null);
    await nextFrame();
    banner.classList.add('on');
    await sleep(MS.shown);
    banner.classList.remove('on');
    // The next member's text must not replace this one while the banner is still on its way out.
    await sleep(MS.leaves);
  }

  /** Nobody waits long for a number. */
  private async levelOf(name: string): Promise<number | null> {
    const answer = profile(this.game.account, name).then((reply) => (reply.ok ? reply.profile.lv : null));
    // The catch belongs to the request itself, so a failure that comes after the clock has won is
    // still handled. Either way null only leaves out the level line.
    return Promise.race([answer.catch(() => null), sleep(MS.level).then(() => null)]);
  }
}
