// captions=1: sirens, the detector, rivals and the radio get captions.
import { setA11y } from '@/shell/a11y/a11yState';
import type { Setup } from '../race';

export default ((_drive, params) => setA11y('captions', params.flag('captions'))) satisfies Setup;
