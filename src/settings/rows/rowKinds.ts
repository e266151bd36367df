/**
 * What the table of the settings screen is written in: tabs, groups and six kinds of row. A row says where its value
 * lives and what it is called; the screen makes its markup, listens to it and paints it.
 */
import type { Game } from '@/core/Game';
import type { Settings } from '@/shell/settings/settings';

/**
 * A text key, a pt-BR phrase, or a function that picks one of them, or words a text, at every paint. An empty text shows
 * nothing.
 */
export type RowText = string | ((game: Game) => string);
type Condition = (game: Game) => boolean;

interface Placed {
  id?: string;
  /** Asked at every paint. */
  shown?: Condition;
}

export interface RowFace extends Placed {
  label?: RowText;
  desc?: RowText;
  /** A remark on the present state, in amber under the description. */
  note?: RowText;
  /** A small sign after the label, such as "Personalizado". */
  tag?: RowText;
  /** How heavy the option is to draw; 0 makes the game lighter. */
  cost?: 0 | 1 | 2 | 3;
  /** The row is dimmed and takes no input. */
  disabled?: Condition;
}

export type Option<Value extends string = string> = readonly [value: Value, label: string, shown?: () => boolean];

/** One of a few buttons. */
export interface ChoiceRow extends RowFace {
  kind: 'choice';
  /** The buttons stand in an element marked `data-<store>="<key>"`. */
  store: string;
  key: string;
  options: readonly Option[];
  /** The left and right arrows choose, and do not only move the focus. */
  radio?: boolean;
  /** Null when no button stands for the present state. */
  get(game: Game): string | null;
  set(game: Game, value: string): void;
}

/** A percentage. `id` is that of the range input. */
export interface SliderRow extends RowFace {
  kind: 'slider';
  id: string;
  range: readonly [min: number, max: number, step: number];
  /** The default, which the track marks. */
  standard?(): number;
  /** A button beside the value goes back to the default. */
  resets?: boolean;
  /** The percentage that one unit of the slider reads as. */
  reads?: number;
  /** How the value reads when it is no percentage. */
  says?(value: number): string;
  get(game: Game): number;
  set(game: Game, value: number): void;
  /** The player lets go. */
  release?(game: Game): void;
}

export interface RowButton extends Placed {
  label: RowText;
  disabled?: Condition;
  press(game: Game): void;
}

/** Words, and any number of buttons that do something. */
export interface ActionRow extends RowFace {
  kind: 'action';
  buttons: readonly RowButton[];
}

/** Rows that stay folded away until they are asked for. */
export interface FoldRow extends Placed {
  kind: 'fold';
  label: string;
  rows: readonly Row[];
}

/** Rows that come and go together, within a group. */
interface Section extends Placed {
  kind: 'section';
  rows: readonly Row[];
}

export interface BlockView {
  /** After every change of a setting, while its tab is on screen. */
  paint?(): void;
  /** Its tab has come on screen. The signal aborts when it leaves, so a preview's loop can end with it. */
  show?(signal: AbortSignal): void;
}

/** Whatever brings its own markup: among a group's rows, or in a column in the place of a group. */
export interface Block extends Placed {
  kind: 'block';
  /** Called once. `root` is empty and in the page already. */
  mount(root: HTMLElement, game: Game): BlockView | undefined;
}

export type Row = ChoiceRow | SliderRow | ActionRow | FoldRow | Section | Block;

export interface Group extends Placed {
  kind?: undefined;
  title?: string;
  tag?: RowText;
  rows: readonly Row[];
}

/** Two columns on a wide screen; on a narrow one the right follows the left. */
export interface Tab {
  id: string;
  label: string;
  left: readonly (Group | Block)[];
  right: readonly (Group | Block)[];
}

export const ON_OFF = [
  ['on', 'Ligado'],
  ['off', 'Desligado'],
] as const;

/** The buttons' values for a field: `on` and `off` stand for a boolean. */
export type ButtonValue<Field> = Field extends boolean ? 'on' | 'off' : Field & string;
export type KeysOf<Record, Field> = { [Key in keyof Record]: Record[Key] extends Field ? Key : never }[keyof Record];

export function toButtonValue(field: string | boolean): string {
  return typeof field === 'string' ? field : field ? 'on' : 'off';
}

/** `current` tells the field's type: in a row of words, "off" is a word like any other. */
export function fromButtonValue<Field>(value: string, current: Field): Field {
  return (typeof current === 'boolean' ? value === 'on' : value) as Field;
}

/** A row of buttons for a field of the settings. */
export function choice<Key extends KeysOf<Settings, string | boolean>>(
  key: Key,
  label: string,
  options: readonly Option<ButtonValue<Settings[Key]>>[],
  more: Partial<ChoiceRow> = {},
): ChoiceRow {
  return {
    kind: 'choice',
    store: 'setting',
    key,
    label,
    options,
    get: ({ settings }) => toButtonValue(settings[key]),
    set: ({ settings, commands }, value) => commands.applySetting(key, fromButtonValue(value, settings[key])),
    ...more,
  };
}

/** A slider from 0 to 100 for a field of the settings. `full` is what the field holds at 100 %. */
export function slider(
  key: KeysOf<Settings, number>,
  label: string,
  { full = 100, ...more }: Partial<SliderRow> & { full?: number } = {},
): SliderRow {
  return {
    kind: 'slider',
    id: key.replace(/[A-Z]/g, (capital) => `-${capital.toLowerCase()}`),
    label,
    range: [0, 100, 5],
    get: ({ settings }) => Math.round((settings[key] * 100) / full),
    set: ({ commands }, value) => commands.applySetting(key, (value * full) / 100),
    ...more,
  };
}

export function action(face: RowFace, ...buttons: RowButton[]): ActionRow {
  return { kind: 'action', buttons, ...face };
}

export function fold(label: string, rows: readonly Row[]): FoldRow {
  return { kind: 'fold', label, rows };
}

export function section(id: string, rows: readonly Row[], shown?: Condition): Section {
  return { kind: 'section', id, rows, shown };
}

export function block(id: string, mount: Block['mount'], shown?: Condition): Block {
  return { kind: 'block', id, mount, shown };
}
