/** The parts of a car's inside, in the order of the garage's bar, with what the camera looks at meanwhile. */
import { circle } from '@/shell/look/icon';
import type { PreviewFocus } from '../view/cabinShots';
import type { InteriorSection } from './interiorPanes';

interface Section {
  readonly id: InteriorSection;
  readonly focus: PreviewFocus;
  /** Path data on a grid of 24. */
  readonly icon: string;
}

export const INTERIOR_SECTIONS: readonly Section[] = [
  {
    id: 'wheel',
    focus: 'wheel',
    icon: `${circle(12, 12, 9)}${circle(12, 12, 2.4)}M3.2 11l6.4.6M20.8 11l-6.4.6M12 14.4V21`,
  },
  { id: 'seats', focus: 'seats', icon: 'M8 2.5h4v3H8zM7.5 8h5l1.5 7.5h5.5V19H8zM10 19v2.5M17.5 19v2.5' },
  {
    id: 'leather',
    focus: 'leather',
    icon: 'M4 4h16v16H4zM7.5 7.5h2M12 7.5h2M7.5 16.5h2M12 16.5h2M16.5 7.5v2M16.5 12v2M7.5 11v2',
  },
  { id: 'stitch', focus: 'leather', icon: 'M2.5 17h3M8 17h3M13.5 17h3M19 17h2.5M6 13.5L17.5 3.5l2 2L8 14z' },
  { id: 'trim', focus: 'trim', icon: 'M2 15c1-6 4-8.5 10-8.5S21 9 22 15l-3 3H5zM6 12h5M14 12h4' },
  { id: 'leds', focus: 'leds', icon: 'M3 15.5h18v3H3zM12 4v6M5.5 6.5l2.5 4M18.5 6.5l-2.5 4' },
  { id: 'details', focus: 'details', icon: 'M3.5 5h7v14h-7zM13.5 5h7v14h-7zM6 9h2M6 12h2M16 9h2M16 12h2' },
  {
    id: 'driver',
    focus: 'driver',
    icon: `${circle(12, 7.5, 3.5)}M5 20c.5-4.5 3-6.5 7-6.5s6.5 2 7 6.5M2.5 7v4M21.5 7v4`,
  },
];
