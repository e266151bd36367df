// A page cannot change what the browser says of itself to a server, so the pretend app shell is known by its address.
import type { BackEnd } from '../BackEnd';
import { SHELL_MARKS } from './browser/shellMarks';

const SHELL_PAGE = /\/api\/stand-ins\/app(?:\?(?:.*&)?shell=(\w+))?/;

/** The marks that the app of such a page adds to its user agent. */
export function pretendMarks({ settings }: BackEnd, pageAddress = ''): string {
  const page = settings.standIns ? SHELL_PAGE.exec(pageAddress) : null;
  return page ? (SHELL_MARKS[page[1]] ?? SHELL_MARKS.android) : '';
}
