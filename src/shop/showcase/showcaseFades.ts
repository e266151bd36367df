/** Shows and hides the showroom's canvas without a flash: it appears only once something new has been drawn. */
import type { BuiltCar } from '@/cars/build/builtCar';
import type { ShopGarage } from '@/scenery/stages/ShopGarage';
import { showcase } from './showcaseState';

/** `newCarMs` comes after the old car has faded out, and `pauseMs` after the whole showroom has. */
const FADE = { carOut: '0.14s', carIn: '0.28s', newCarMs: 150, pauseMs: 380 } as const;

let pauseTimer: ReturnType<typeof setTimeout> | undefined;

const isMounted = (garage: ShopGarage, host: HTMLElement) =>
  showcase.shopGarageScene === garage && showcase.shopGarageHost === host;

function showWhenDrawn(garage: ShopGarage, host: HTMLElement, onDrawn = () => {}): void {
  garage.whenDrawn(() => {
    if (!isMounted(garage, host)) return;
    onDrawn();
    if (!showcase.showcaseHidden) host.style.opacity = '1';
  });
}

export function fadeInShowcase(garage: ShopGarage, host: HTMLElement): void {
  showcase.showcaseDrawn = false;
  showWhenDrawn(garage, host, () => {
    showcase.showcaseDrawn = true;
  });
}

/** For an open sheet that the showroom has nothing to show for. Once it is out of sight it is not drawn either. */
export function setShowcaseHidden(hidden: boolean): void {
  const { shopGarageScene: garage, shopGarageHost: host } = showcase;
  if (!garage || !host) return;
  if (hidden === showcase.showcaseHidden) {
    if (!hidden) garage.pause(false);
    return;
  }
  showcase.showcaseHidden = hidden;
  clearTimeout(pauseTimer);
  if (hidden) {
    host.style.opacity = '0';
    pauseTimer = setTimeout(() => {
      if (isMounted(garage, host) && showcase.showcaseHidden) garage.pause(true);
    }, FADE.pauseMs);
    return;
  }
  garage.pause(false);
  if (showcase.showcaseDrawn) showWhenDrawn(garage, host);
}

export function forgetShowcaseFades(): void {
  clearTimeout(pauseTimer);
  showcase.showcaseDrawn = showcase.showcaseHidden = false;
}

/** One car gives way to another in the dark. */
export function crossfadeCar(garage: ShopGarage, host: HTMLElement, car: BuiltCar, key: string): void {
  const fade = (opacity: string, seconds: string) => {
    host.style.transition = `opacity ${seconds} ease`;
    host.style.opacity = opacity;
  };
  fade('0', FADE.carOut);
  setTimeout(() => {
    if (!isMounted(garage, host)) return;
    garage.useCar(car, key);
    garage.whenDrawn(() => {
      if (isMounted(garage, host) && !showcase.showcaseHidden) fade('1', FADE.carIn);
    });
  }, FADE.newCarMs);
}
