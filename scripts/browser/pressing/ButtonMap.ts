// What a walk has learned of the game's buttons: which have been pressed, and which press brings others into reach.
import type { SeenControl } from './inPage/controls';

/** All tabs and options are pressed, but of a long list of cards that are alike only the first. */
const FAMILY = { short: 8, ofALongOne: 2 } as const;
/** A way that has been taken so often leads in a circle. */
const MOST_STEPS = 25;
const LEAVING = /close|back|cancel|later|-no\b|-done|skip|-x\b|Fechar|Voltar|Agora não|Cancelar|Depois|Sair/i;
/** They end what is being walked. */
const ENDING = /logout|signout|delete|reset|excluir|apagar|Sair da conta|Restaurar/i;

export interface KnownControl extends SeenControl {
  presses: number;
  /** Something lay over it, or it had gone. */
  lost: boolean;
  /** The controls that could be reached after it was last pressed. */
  readonly leadsTo: Set<string>;
}

type Wish = (control: KnownControl) => boolean;

export class ButtonMap {
  private readonly controls = new Map<string, KnownControl>();

  get size(): number {
    return this.controls.size;
  }

  get pressed(): number {
    return [...this.controls.values()].filter(({ presses }) => presses > 0).length;
  }

  learn(seen: readonly SeenControl[]): void {
    for (const control of seen) {
      const known = this.controls.get(control.key);
      if (known) known.chosen = control.chosen;
      else this.controls.set(control.key, { ...control, presses: 0, lost: false, leadsTo: new Set() });
    }
  }

  /** A new control in reach, or the first step towards one that is not. Ways out come after everything else. */
  next(inReach: readonly SeenControl[]): KnownControl | undefined {
    const here = this.known(inReach);
    for (const rank of [isOrdinary, leaves, ends]) {
      const wish: Wish = (control) => this.isNew(control) && rank(control);
      const found = here.find(wish) ?? this.stepTowards(wish, here);
      if (found) return found;
    }
    return undefined;
  }

  offersNew(inReach: readonly SeenControl[]): boolean {
    return this.known(inReach).some((control) => this.isNew(control) && isOrdinary(control));
  }

  private known(seen: readonly SeenControl[]): KnownControl[] {
    return seen.flatMap(({ key }) => this.controls.get(key) ?? []);
  }

  private isNew(control: KnownControl): boolean {
    return control.presses === 0 && !control.lost && this.familyWants(control);
  }

  private familyWants({ family }: SeenControl): boolean {
    const members = [...this.controls.values()].filter((control) => control.family === family);
    return members.length <= FAMILY.short || members.filter(({ presses }) => presses > 0).length < FAMILY.ofALongOne;
  }

  /** Breadth first through what the presses have led to so far. */
  private stepTowards(wish: Wish, here: readonly KnownControl[]): KnownControl | undefined {
    const visited = new Set(here);
    const ways = here.filter(({ presses }) => presses < MOST_STEPS).map((control) => ({ first: control, at: control }));
    for (const { first, at } of ways) {
      for (const key of at.leadsTo) {
        const control = this.controls.get(key);
        if (!control || visited.has(control)) continue;
        if (wish(control)) return first;
        visited.add(control);
        ways.push({ first, at: control });
      }
    }
    return undefined;
  }
}

const matches = (pattern: RegExp, { key, name }: SeenControl) => pattern.test(key) || pattern.test(name);
const ends: Wish = (control) => matches(ENDING, control);
const leaves: Wish = (control) => matches(LEAVING, control) && !ends(control);
const isOrdinary: Wish = (control) => !leaves(control) && !ends(control);
