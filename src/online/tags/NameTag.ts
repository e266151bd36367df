/**
 * The plate with a player's name that hangs over their car. Every frame a layout decides in which form it shows; the
 * tag fades there, and keeps the marks by which the layout knows what it decided before.
 */
import { Color, Sprite, SpriteMaterial } from 'three';
import { goldName, type NameLine, shownTags } from '@/account/tags/nameLine';
import { plateOptions } from '@/account/tags/plateOptions';
import { markTexture, PLATE_PX, type PlateTexture, plateTexture } from '@/account/tags/tagTextures';
import { drawNamePlate, type NamePlateOpts } from '@/cars/effects/namePlate';
import { PLATE_GOLD } from '@/cars/effects/plateShapes';
import { drawPlatformIcon, platformOf } from '../platformBadges';
import type { RosterEntry } from '../relay/relayRecords';
import { letterWhenIdle } from './plateQueue';

/** The name with its first tag, or with all that the player shows. */
export type NameTier = 'compact' | 'full';
type ShownTier = NameTier | 'mark';

/** Metres, at scale 1. */
const WIDTH = 3.8;
const PX = WIDTH / PLATE_PX.width;
/** The band with the name; and with a title above it. */
export const NAME_ROW = 56 * PX;
const TITLED_ROW = 112 * PX;
/** How high the tags hang. Larger ones hang higher, so that they stay off the roof. */
const CLEAN = { bottom: 1.95, perScale: 0.45, fullMargin: 8 * PX } as const;
const CLASSIC = { middle: 2.45, perScale: 0.75, compactDrop: 20 * PX, titledDrop: 4 * PX, nameDrop: 24 * PX } as const;
const MARK_BOTTOM = 2.05;
const FIRST_HEIGHT = 2.3;

const FADE_RATE = { clean: 8, classic: 12 } as const;
const LEAST_READABLE = 0.05;
/** After the haze on the horizon, at whose height the tags float. */
const DRAW_ORDER = 10;
const LONG_AGO = -1e9;
const TINTS = { none: new Color('#fff'), gold: new Color(PLATE_GOLD), other: new Color('#3fe0ff') } as const;

/** The lower edge of a name in the clean layout. */
export function cleanBottom(scale: number): number {
  return CLEAN.bottom + (Math.max(1, scale) - 1) * CLEAN.perScale;
}

function classicMiddle(scale: number): number {
  return CLASSIC.middle + (scale - 1) * CLASSIC.perScale;
}

/** A player as the roster has them: with what stands around the name, and what they drive with. */
type TagLine = NameLine & Pick<RosterEntry, 'pf'>;

export class NameTag {
  readonly mat = new SpriteMaterial({ transparent: true, depthWrite: false, fog: false });
  readonly sprite = new Sprite(this.mat);
  tier: ShownTier | 'off' = 'compact';
  /** On its way to the opacity that the layout wants. */
  alpha = 1;

  /** What the layouts decided last: the name gave way to another; it is in the middle of the road, near, or dimmed. */
  squeezed = false;
  centerOn = false;
  nearOn = false;
  dimOn = false;
  /** On the layout's clock: when it was last on screen, and when it last came there. */
  seenAt = LONG_AGO;
  enterAt = 0;

  private readonly compact = plateTexture(PLATE_PX.compact);
  private compactW = 0;
  /** Only for players with more to show than fits the compact plate. It is lettered when there is time. */
  private full: PlateTexture | null = null;
  private fullW = 0;
  private pf: RosterEntry['pf'];
  private readonly hasTitle: boolean;
  private readonly hasMore: boolean;
  private readonly tint: Color;
  private dropJob = (): void => {};
  private bare = false;

  constructor(
    private name: string,
    private readonly line: TagLine,
    /** Marks it as a person's. */
    private readonly player: boolean,
  ) {
    this.pf = line.pf;
    this.hasTitle = Boolean(line.vip && line.title);
    this.hasMore = this.hasTitle || shownTags(line).length > 1;
    this.tint = goldName(line) || line.gt ? TINTS.gold : TINTS.other;
    this.sprite.renderOrder = DRAW_ORDER;
    this.sprite.position.y = FIRST_HEIGHT;
    this.drawCompact();
    this.wear(this.compact, PLATE_PX.compact, 1);
    if (this.hasMore) this.dropJob = letterWhenIdle(() => this.drawFull());
  }

  setName(name: string): void {
    if (name === this.name) return;
    this.name = name;
    this.redraw();
  }

  /** What the player drives with has changed. */
  setPf(pf: RosterEntry['pf']): void {
    if (pf === this.pf) return;
    this.pf = pf;
    this.redraw();
  }

  /** The name alone, or with all that the player shows. */
  setBare(bare: boolean): void {
    if (bare === this.bare) return;
    this.bare = bare;
    this.redraw();
  }

  dispose(): void {
    this.dropJob();
    this.compact.dispose();
    this.full?.dispose();
    this.mat.dispose();
  }

  hide(): void {
    this.tier = 'off';
    this.alpha = 0;
    this.sprite.visible = false;
  }

  /** `lift` raises the name over another, in metres. */
  apply(tier: NameTier, scale: number, lift: number, alpha: number, dt: number): void {
    this.fadeIn(tier, alpha, dt);
    const full = tier === 'full' ? this.full : null;
    const height = full ? PLATE_PX.full : PLATE_PX.compact;
    this.wear(full ?? this.compact, height, scale);
    const margin = full ? CLEAN.fullMargin : 0;
    this.sprite.position.y = cleanBottom(scale) + ((height * PX) / 2 - margin) * scale + lift;
  }

  /** Only a small diamond, of so many metres. */
  applyMark(size: number, alpha: number, dt: number): void {
    this.fadeIn('mark', alpha, dt);
    this.mat.map = markTexture();
    this.mat.color.copy(this.tint);
    this.sprite.scale.set(size, size, 1);
    this.sprite.position.y = MARK_BOTTOM + size / 2;
  }

  /** All that the plate has to show, hung by its middle. An `alpha` of 0 hides it. */
  applyClassic(scale: number, alpha: number, dt: number): void {
    if (alpha === 0) {
      this.hide();
      return;
    }
    const jumps = dt === 0 || this.tier === 'off';
    this.alpha += (alpha - this.alpha) * (jumps ? 1 : Math.min(1, FADE_RATE.classic * dt));
    this.show('full', this.alpha);
    if (this.hasMore && !this.full) this.drawFull();
    this.wear(this.full ?? this.compact, this.full ? PLATE_PX.full : PLATE_PX.compact, scale);
    this.sprite.position.y = classicMiddle(scale) - (this.full ? 0 : CLASSIC.compactDrop * scale);
  }

  /** The lettering that must not be covered, in metres at scale 1. */
  nameWidth(tier: NameTier): number {
    return (tier === 'full' && this.full ? this.fullW : this.compactW) * PX;
  }

  rowHeight(tier: NameTier): number {
    return this.isTitled(tier) ? TITLED_ROW : NAME_ROW;
  }

  /** The middle of the lettering in the classic layout. */
  classicRowMiddle(scale: number): number {
    return classicMiddle(scale) - (this.isTitled('full') ? CLASSIC.titledDrop : CLASSIC.nameDrop) * scale;
  }

  /** Where a name ends and how large it is, for what floats over it. False while there is no name to read. */
  textBox(out: { top: number; k: number }): boolean {
    const { sprite, tier, mat } = this;
    if (!sprite.visible || tier === 'off' || tier === 'mark' || mat.opacity < LEAST_READABLE) return false;
    out.top = sprite.position.y + sprite.scale.y / 2;
    out.k = sprite.scale.x / WIDTH;
    return true;
  }

  /** The upper end of a shown mark, else 0. */
  get markTop(): number {
    const { sprite, tier } = this;
    return sprite.visible && tier === 'mark' ? sprite.position.y + sprite.scale.y / 2 : 0;
  }

  private isTitled(tier: NameTier): boolean {
    return tier === 'full' && this.full !== null && this.hasTitle && !this.bare;
  }

  private fadeIn(tier: ShownTier, alpha: number, dt: number): void {
    this.alpha += (alpha - this.alpha) * Math.min(1, FADE_RATE.clean * dt);
    this.show(tier, dt === 0 ? alpha : this.alpha);
  }

  private show(tier: ShownTier, opacity: number): void {
    this.tier = tier;
    this.mat.opacity = opacity;
    this.sprite.visible = true;
  }

  private wear(texture: PlateTexture, heightPx: number, scale: number): void {
    this.mat.map = texture;
    this.mat.color.copy(TINTS.none);
    this.sprite.scale.set(WIDTH * scale, heightPx * PX * scale, 1);
  }

  private redraw(): void {
    this.drawCompact();
    if (this.full) this.drawFull();
  }

  private drawCompact(): void {
    const tags = shownTags(this.line).slice(0, 1);
    this.compactW = this.draw(this.compact, { ...this.line, tags, title: '' });
  }

  private drawFull(): void {
    this.dropJob();
    this.full ??= plateTexture(PLATE_PX.full);
    this.fullW = this.draw(this.full, this.line);
  }

  private draw(texture: PlateTexture, line: NameLine): number {
    const code = platformOf({ pf: this.pf });
    const options = plateOptions(this.bare ? { gold: goldName(this.line), tags: [], nopod: true } : line);
    const platformIcon: NamePlateOpts['platformIcon'] =
      code && ((context, x, y, size, color) => drawPlatformIcon(context, code, x, y, size, color));
    return drawNamePlate(texture, this.name, { ...options, platformIcon }, this.player ? 'player' : 'npc');
  }
}
