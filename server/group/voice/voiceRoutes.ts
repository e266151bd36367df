// Where a game learns how to reach other players' games for the voice chat. No host is built in: without a TURN server
// two games connect directly, and then each sees the other's address.
import { createHmac } from 'node:crypto';
import { route } from '../../http/route';
import { HOUR_MS, SECOND_MS } from '../../time/calendar';

/** A game asks again after three hours; a connection made just before that must still hold through an evening. */
const PASS_LASTS_MS = 12 * HOUR_MS;

interface IceServer {
  urls: string[];
  username?: string;
  credential?: string;
}

export const voiceRoutes = {
  'GET /api/turn': route({
    access: 'anyone',
    handle({ backEnd, now }) {
      const { stunUrls, turnUrls, turnSecret } = backEnd.settings.voice;
      const iceServers: IceServer[] = [];
      if (stunUrls.length > 0) iceServers.push({ urls: stunUrls });
      if (turnUrls.length > 0 && turnSecret) iceServers.push({ urls: turnUrls, ...turnPass(turnSecret, now) });
      return { iceServers };
    },
  }),
};

/** A name that says when it ends, signed with the secret that the TURN server shares. */
function turnPass(secret: string, now: number) {
  const username = String(Math.round((now + PASS_LASTS_MS) / SECOND_MS));
  return { username, credential: createHmac('sha1', secret).update(username).digest('base64') };
}
