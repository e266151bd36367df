/** Runs in a page's head before the first paint: keeps room for the question about ads, so that nothing jumps later. */
import { readText } from '@/base/storage';
import { CONSENT_KEY, hasPixel } from './pixel';

if (hasPixel() && readText(CONSENT_KEY) === null) document.documentElement.classList.add('pre-consent');
