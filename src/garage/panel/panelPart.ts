/** What the garage's panel asks of everything that it holds: a tab, an option, an editor, a bar. */
import type { CarLook } from '@/cars/look/carLook';
import type { LookRights } from '@/cars/owned/lookRights';
import type { OwnedList } from '@/cars/owned/ownedItems';

export interface GarageView {
  /** With whatever is being tried on. */
  readonly look: CarLook;
  readonly vip: boolean;
  /** With the loans, and with the pieces that belong to this one car. */
  readonly owned: OwnedList;
  readonly rights: LookRights;
}

export interface PanelPart {
  /** After every change, for as long as the part shows. It must be cheap: a colour picker calls it as it moves. */
  paint(view: GarageView): void;
  /** The camera's pose when the part comes up; without one the camera circles the car. */
  focus?(view: GarageView): string | null;
  /** The part leaves the screen. */
  close?(): void;
}

/** One block of a tab. */
export interface PanelOption extends PanelPart {
  readonly root: HTMLElement;
}
