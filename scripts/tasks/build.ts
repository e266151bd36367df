// `npm run build`: the game as it is served, in `dist`.
import { buildWhenChanged } from '../build/buildGame';

await buildWhenChanged();
