// Twelve looks that between them wear every garage part, so that one contact sheet shows them all on a model.
import type { CarLook } from '@/cars/look/carLook';

// biome-ignore format: one look a line
export const PART_SETS: readonly Partial<CarLook>[] = [
  { wing: 'duck', bumperF: 'sport', bumperR: 'sport', skirts: 'sport', exhaust: 'dual', hood: 'vents', mirrors: 'race' },
  { wing: 'gt', bumperF: 'track', bumperR: 'track', skirts: 'kit', exhaust: 'quad', hood: 'scoop', mirrors: 'aero' },
  { wing: 'lip', bumperF: 'triple', exhaust: 'center', hood: 'open', mirrors: 'chrome', fx: 'ya' },
  { wing: 'hoop', bumperF: 'lipline', exhaust: 'oval', hood: 'engine', plateText: 'CORVENA' },
  { wing: 'triple', bumperF: 'jdm', bumperR: 'sport', exhaust: 'hood', hood: 'blower' },
  { wing: 'pedestal', exhaust: 'big', sx: '0ab30', fx: 'kf' },
  { wing: 'roof', exhaust: 'hoodmini', hood: 'vents', plates: 'off' },
  { wing: 'sedan', exhaust: 'side', sx: '0cc20', bumperR: 'track' },
  { wing: 'swan', exhaust: 'hoodmini', hood: 'engine', sx: '0ad20' },
  { wing: 'roof2', exhaust: 'center', bumperR: 'sport', sx: '0da10' },
  { wing: 'active', exhaust: 'quad', sx: '0be30' },
  { wing: 'none', esc: 1, sx: '0aa10', fx: 'pa' },
];
