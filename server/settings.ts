// What whoever runs the server may choose, read once from the environment. docs/hosting.md lists every setting.
import { join } from 'node:path';
import { LOCAL_PORT } from '@/base/localPort';
import { SetupFault } from './SetupFault';

const DEFAULT_DATABASE = join(import.meta.dirname, '../data/corvena.sqlite');
const THIS_MACHINE = ['127.0.0.1', '::1', 'localhost'];

/** Phone networks put hundreds of players behind one address. */
const DEFAULT_OF_ADDRESS = { signUpsAnHour: 100, sockets: 1000 } as const;

const listOf = (text = ''): string[] => text.split(/[\s,]+/).filter(Boolean);

const countOf = (text: string | undefined, usual: number): number => {
  const count = Number.parseInt(text ?? '', 10);
  return count > 0 ? count : usual;
};

export type Environment = Readonly<Record<string, string | undefined>>;
export type Settings = ReturnType<typeof readSettings>;

/** An empty text means "not set": no key has a default, and what needs a missing one is refused. */
export function readSettings(env: Environment) {
  const port = Number.parseInt(env.PORT ?? '', 10);
  const settings = {
    port: port >= 0 && port <= 0xffff ? port : LOCAL_PORT,
    host: env.HOST || THIS_MACHINE[0],
    /** A file, or ":memory:". */
    database: env.DATABASE || DEFAULT_DATABASE,
    /** Pages served from elsewhere that may call the API. */
    pageOrigins: listOf(env.PAGE_ORIGINS),
    /** A proxy stands in front, and tells the caller's address in X-Forwarded-For. */
    behindProxy: env.BEHIND_PROXY === '1',
    /** How many accounts one address may make in an hour, and how many sockets it may hold open. */
    ofAddress: {
      signUpsAnHour: countOf(env.SIGN_UPS_BY_ADDRESS, DEFAULT_OF_ADDRESS.signUpsAnHour),
      sockets: countOf(env.SOCKETS_BY_ADDRESS, DEFAULT_OF_ADDRESS.sockets),
    },
    /** Stand-ins of our own take the place of outside services, and the limits by address are lifted. */
    standIns: env.STAND_INS === '1',
    /** Ranked duels, tournaments and the meet take several accounts of one device, to try them in several tabs. */
    sameDeviceDuels: env.SAME_DEVICE_DUELS === '1',
    staffKey: env.STAFF_KEY ?? '',
    /** The VAPID keys of web push (`npx web-push generate-vapid-keys`), and a mailto: or https: address of ours. */
    push: {
      publicKey: env.PUSH_PUBLIC_KEY ?? '',
      privateKey: env.PUSH_PRIVATE_KEY ?? '',
      subject: env.PUSH_SUBJECT ?? '',
    },
    /** The store's pages on which a player becomes a tester and gets the app. */
    closedTest: { optIn: env.TESTER_OPT_IN_URL ?? '', store: env.TESTER_STORE_URL ?? '' },
    /** Whom Google and Apple make their sign-in tokens out to. */
    clientIds: { google: env.GOOGLE_CLIENT_ID ?? '', apple: env.APPLE_CLIENT_ID ?? '' },
    /**
     * For the voice chat: hosts that tell a game its address (stun:…), and hosts that carry the voices (turn:… or
     * turns:…) with the secret that they share with this server.
     */
    voice: {
      stunUrls: listOf(env.STUN_URLS),
      turnUrls: listOf(env.TURN_URLS),
      turnSecret: env.TURN_SECRET ?? '',
    },
    /**
     * For the check of a streamer's followers: the app's key and secret, the addresses of the provider's sign-in and API,
     * and that of our own return page, as it is registered there.
     */
    followerCheck: {
      clientKey: env.TIKTOK_CLIENT_KEY ?? '',
      clientSecret: env.TIKTOK_CLIENT_SECRET ?? '',
      signInUrl: env.TIKTOK_SIGN_IN_URL ?? '',
      apiUrl: env.TIKTOK_API_URL ?? '',
      returnUrl: env.TIKTOK_RETURN_URL ?? '',
    },
    /** The mail service, as smtps://user:password@host, and the sender of the game's e-mails. */
    smtpUrl: env.SMTP_URL ?? '',
    mailFrom: env.MAIL_FROM ?? '',
  };
  if (settings.standIns && (settings.behindProxy || !THIS_MACHINE.includes(settings.host))) {
    throw new SetupFault(
      'STAND_INS=1 lets anybody sign in as anybody: it is refused on a server that is open to a network.',
    );
  }
  return settings;
}
