// The garage's tab for the inside of the car, section by section. `rows` are its settings.
import type { Player } from '../../../scripts/browser/player';
import type { Walks } from '../../../scripts/browser/walks';

const section =
  (id: string, ...then: string[]) =>
  ({ press }: Player) =>
    press('#btn-garage', '[data-tab="interior"]', `[data-sec="${id}"]`, ...then);

export default {
  wheel: section('wheel'),
  tried: section('wheel', '#int-wheel-drift'),
  seats: section('seats'),
  leather: section('leather'),
  trim: section('trim'),
  leds: section('leds'),
  details: section('details'),
  driver: section('driver'),
  rows: ({ press }) => press('#btn-settings', '#set-tab-camera'),
} satisfies Walks;
