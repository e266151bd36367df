/** What the landing page's scripts write into it. The page is built once in each language. */
import { INVITATION_GOAL, INVITATION_REWARD as invited } from '@/account/invitationReward';
import { writeNumber } from '@/base/writeNumber';
import { WELCOME_GIFT as welcome } from '@/economy/promisedGifts';

const { races } = INVITATION_GOAL;

/**
 * Texts in parts are cut where a script puts something in between. showInvite sets the word for
 * the draws after account[0] and after races[0], so both have to end in the bare number of
 * tickets: with 3 of them, "and 3" is followed by "spins" and then by "when you make your account,
 * and". There is no iPhone entry under build, since fillButtons asks for none. The closing "as
 * const" fixes the length of each list, and PT is held to it.
 */
const EN = {
  badge: { appStore: 'Download on the App Store', play: 'Get it on Google Play' },
  main: {
    android: ['Get it on Google Play', 'Android · free'],
    windows: ['Download for Windows', '110 MB · wheel and gamepad · free'],
    web: ['Play in browser', 'Nothing to install · free'],
  },
  build: {
    title: 'Build yours in the game',
    android: 'free on Google Play',
    windows: 'Windows · free · wheel and gamepad',
    web: 'in the browser · free',
  },
  windowsShort: '110 MB · free',
  free: 'Free',
  iphoneNote: 'Free on iPhone and iPad. Same account as Android and PC.',
  alsoOnMobile: 'Also on mobile',
  sameAccount: 'Same account on phone and PC',
  appStoreFree: 'Free on the App Store',
  wheelAndGamepad: 'Wheel and gamepad',
  yourDevice: 'Your device',
  browser: 'Browser',
  browserLine: 'Nothing to install. Wheels and gamepads work.',
  downloaded: ['Already downloaded?', 'Just install'],
  gift: {
    title: 'Double gift',
    invitedBy: 'Invited by',
    account: [
      `${writeNumber(welcome.gold, 'en')} gold, ${welcome.gems} diamonds and ${welcome.tickets}`,
      'when you make your account, and',
    ],
    races: [`${invited.tickets}`, `and ${invited.gold} gold`, `after your first ${races} races.`],
  },
  spins: 'spins',
  tokens: 'tokens',
  racingNow: 'racing now',
  multiplayer: 'Online multiplayer',
  driverOnline: ['driver online now', 'drivers online now'],
} as const;

/**
 * Turns the exact English words into plain strings, going down through groups and lists while
 * keeping their keys and lengths. Without it PT would have to repeat the English to compile; with
 * it, a missing key or a third entry in a pair is still an error.
 */
type Widened<Texts> = { readonly [Key in keyof Texts]: Texts[Key] extends string ? string : Widened<Texts[Key]> };

/**
 * Keeps the cuts of the English: account[0] ends in the number of tickets here too, because the
 * word for the draws comes right after it.
 */
const PT: Widened<typeof EN> = {
  badge: { appStore: 'Baixar na App Store', play: 'Disponível no Google Play' },
  main: {
    android: ['Baixar no Google Play', 'Android · grátis'],
    windows: ['Baixar para Windows', '110 MB · volante e controle · grátis'],
    web: ['Jogar no navegador', 'Sem instalar nada · grátis'],
  },
  build: {
    title: 'Monte o seu no jogo',
    android: 'grátis no Google Play',
    windows: 'Windows · grátis · volante e controle',
    web: 'no navegador · grátis',
  },
  windowsShort: '110 MB · grátis',
  free: 'Grátis',
  iphoneNote: 'Grátis no iPhone e no iPad. A mesma conta do Android e do PC.',
  alsoOnMobile: 'Também no celular',
  sameAccount: 'A mesma conta no celular e no PC',
  appStoreFree: 'Grátis na App Store',
  wheelAndGamepad: 'Volante e controle',
  yourDevice: 'Seu aparelho',
  browser: 'Navegador',
  browserLine: 'Sem instalar nada. Funciona com volante e controle.',
  downloaded: ['Já baixou?', 'É só instalar'],
  gift: {
    title: 'Presente em dobro',
    invitedBy: 'Convite de',
    account: [
      `${writeNumber(welcome.gold, 'pt-BR')} de ouro, ${welcome.gems} diamantes e ${welcome.tickets}`,
      'ao criar a conta, e',
    ],
    races: [`${invited.tickets}`, `e ${invited.gold} de ouro`, `depois das ${races} primeiras corridas.`],
  },
  spins: 'giros',
  tokens: 'cones',
  racingNow: 'correndo agora',
  multiplayer: 'Multiplayer online',
  driverOnline: ['piloto online agora', 'pilotos online agora'],
};

/**
 * Read once, while the module loads, so the page needs its language before the import. Both en and
 * en-US match; pt-BR, or no language at all, gives Portuguese.
 */
export const isEnglish = /^en/i.test(document.documentElement.lang);
export const TEXTS: Widened<typeof EN> = isEnglish ? EN : PT;
