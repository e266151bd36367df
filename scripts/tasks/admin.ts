// `npm run admin -- <command>`: looks into the back end's database and changes it, also while the server runs.
import { runAdmin } from '../../server/admin/runAdmin';
import { BackEnd } from '../../server/BackEnd';
import { readSettings } from '../../server/settings';

const { ok, text } = await runAdmin(
  new BackEnd(readSettings(process.env), { leavesOlder: true }),
  process.argv.slice(2),
  console.log,
);
(ok ? console.log : console.error)(text);
process.exitCode = ok ? 0 : 1;
