/** What the landing page says before any script has run, by language. The build writes it into the page; tags are meant. */

// The build's configuration reads this file, and does not know "@/".
import { INVITATION_GOAL, INVITATION_REWARD as invited } from '../../account/invitationReward';
import { writeNumber } from '../../base/writeNumber';
import { WELCOME_GIFT as welcome } from '../../economy/promisedGifts';

/**
 * Goes into inviteGift below, in both languages. landingTexts.ts takes the number from the same
 * goal for the sentence it writes to invited visitors, and the gold, gems and tickets come from
 * the same two constants there and here, so a changed reward reaches both files. In this one the
 * numbers are set into the texts while the module loads: the page that is already built keeps the
 * old ones until it is built again.
 */
const { races } = INVITATION_GOAL;

/**
 * The shape that both languages share, though it holds them together loosely. Any string is a
 * valid name under words, so a misspelled or missing one passes the compiler, unlike in
 * landingTexts.ts, where Widened holds the Portuguese to the English keys. In the tests a name
 * that is not found leaves an empty place in the page. A word that is added or renamed therefore
 * has to be changed in both languages and in the markup by hand. A question needs its answer to
 * compile, but nothing compares how many questions the two languages have.
 */
interface PageTexts {
  /** The page's own words, by the name that stands for them in the markup. */
  words: Readonly<Record<string, string>>;
  /** The quick answers. */
  questions: readonly (readonly [question: string, answer: string])[];
}

/**
 * The words are markup, so a literal < or & in one has to be written as an entity. The spans
 * marked data-tk in inviteGift and giftText have to stay around the word for the draws: nameDraws
 * in liveCounters.ts looks for that mark and writes "tokens" there when the server says so, and a
 * word without it would stay "spins". Some facts also stand in landingTexts.ts, such as the 110 MB
 * of the installer and the line "Online multiplayer", and a change to one has to be made in both
 * files.
 */
const EN: PageTexts = {
  words: {
    lang: 'en',
    locale: 'en_US',
    title: 'Corvena · Free online night street racing game',
    description:
      'Weave through traffic at night, outrun the police and race your crew online. Free on Android, iPhone and PC.',
    posterAlt: 'A white car on its nitro, about to dive into a tunnel full of traffic',
    gameplay: 'Real gameplay',
    languages: 'Language',
    online: 'Online multiplayer',
    someone: 'Someone',
    invited: 'invited you to race',
    inviteGift: `Make an account, finish ${races} races and get ${invited.tickets} <span data-tk>spins</span> and ${invited.gold} gold.`,
    headline: 'Weave the traffic.',
    headline2: 'Outrun the cops.',
    lead: 'Night street racing online with your crew. Free, with no ads mid-race.',
    factOs: 'Android 7 or newer',
    factOff: 'Plays offline too',
    after: 'Downloaded? <em>Almost there</em>',
    afterSteps:
      'Keep the file if the browser asks, open <b>Corvena-Setup.exe</b>, and if Windows warns you choose More info, then Run anyway.',
    again: 'Download again',
    garage: 'Build yours <em>in the garage</em>',
    canvas: '3D car: drag or use the arrow keys to spin it',
    opening: 'Opening the garage…',
    hint: 'Drag to spin',
    options: 'What to change',
    no3d: 'This browser could not open the 3D view. The in-game garage has it all: paint, wheels, neon, laser and every part.',
    get: 'Get it <em>free</em>',
    androidLine: 'On Google Play, for Android 7 or newer.',
    iosLine: 'On the App Store, for iPhone and iPad.',
    windows: 'Download for Windows',
    play: 'Play in browser',
    pcLine: '110 MB. Wheels and gamepads work.',
    install: 'How to install',
    install1: 'If the browser warns you about the download, choose to keep the file.',
    install2: 'Open the installer. If Windows shows a warning, choose More info, then Run anyway.',
    install3: 'Find Corvena on your desktop and drive.',
    gift: 'Welcome gift',
    giftText: `Make an account and find <b>${writeNumber(welcome.gold, 'en')} gold, ${welcome.gems} diamonds and ${welcome.tickets} <span data-tk>spins</span></b> in your inbox. No card needed.`,
    kings: 'Kings <em>of the road</em>',
    kingsLine: 'The real leaderboard, live, from one global server.',
    rankNote: 'Longest run in Record mode',
    live: 'live',
    answers: 'Quick answers',
    road: 'The road is <em>waiting</em>',
    terms: 'Terms',
    privacy: 'Privacy',
  },
  questions: [
    ['Is it really free?', 'Yes. Every mode is free to play, and you earn cars, paint and parts by driving.'],
    ['Are there ads?', 'Never in the middle of a race.'],
    [
      'Can I race friends in other countries?',
      'Yes. Everybody drives on the same server. Open a room and send them the code.',
    ],
    ['Which languages does it speak?', 'English, Portuguese and Spanish. It starts in the language of your device.'],
    [
      'What costs money?',
      'Optional looks, passes and a few exclusive cars. You can also win without spending anything.',
    ],
    [
      'Is the app safe?',
      'It comes from us alone, reads neither your contacts nor your photos, and you can delete your account in the game.',
    ],
    [
      'Will it run on my phone?',
      'It is made for cheap phones too: the game picks the graphics that yours can draw smoothly.',
    ],
    [
      'Do I keep my progress on another device?',
      'Yes. Sign in with the same account on your phone, your PC or in the browser.',
    ],
  ],
};

/**
 * Has the same names as the English and the same eight questions in the same order. Two links to
 * the scripts are easy to miss. A page whose language is the pt-BR given here gets the Portuguese
 * texts of landingTexts.ts, since that file chooses English just for a language that begins with
 * en. And "giros" inside the data-tk spans is the word that the scripts write for the invitation
 * too; nameDraws replaces both with "cones", so a new word for the draws belongs in both files.
 * Gold is written with the pt-BR form of numbers, apart from the invitation's, which is set in as
 * it is.
 */
const PT: PageTexts = {
  words: {
    lang: 'pt-BR',
    locale: 'pt_BR',
    title: 'Corvena · Jogo grátis de corrida noturna online',
    description:
      'Costure o trânsito à noite, fuja da polícia e corra online com os amigos. Grátis no Android, no iPhone e no PC.',
    posterAlt: 'Um carro branco no nitro, entrando num túnel cheio de trânsito',
    gameplay: 'Gravado no jogo',
    languages: 'Idioma',
    online: 'Multiplayer online',
    someone: 'Alguém',
    invited: 'chamou você para correr',
    inviteGift: `Crie a conta, termine ${races} corridas e ganhe ${invited.tickets} <span data-tk>giros</span> e ${invited.gold} de ouro.`,
    headline: 'Costure o trânsito.',
    headline2: 'Fuja da polícia.',
    lead: 'Corrida noturna online com os seus amigos. Grátis e sem anúncio no meio da corrida.',
    factOs: 'Android 7 ou mais novo',
    factOff: 'Joga sem internet também',
    after: 'Baixou? <em>Falta pouco</em>',
    afterSteps:
      'Mantenha o arquivo se o navegador perguntar, abra o <b>Corvena-Setup.exe</b> e, se o Windows avisar, escolha Mais informações e Executar assim mesmo.',
    again: 'Baixar de novo',
    garage: 'Monte o seu <em>na garagem</em>',
    canvas: 'Carro em 3D: arraste ou use as setas para girar',
    opening: 'Abrindo a garagem…',
    hint: 'Arraste para girar',
    options: 'O que mudar',
    no3d: 'Este navegador não abriu a vista em 3D. A garagem do jogo tem tudo: pintura, rodas, neon, laser e todas as peças.',
    get: 'Baixe <em>grátis</em>',
    androidLine: 'No Google Play, para Android 7 ou mais novo.',
    iosLine: 'Na App Store, para iPhone e iPad.',
    windows: 'Baixar para Windows',
    play: 'Jogar no navegador',
    pcLine: '110 MB. Funciona com volante e controle.',
    install: 'Como instalar',
    install1: 'Se o navegador avisar sobre o download, escolha manter o arquivo.',
    install2: 'Abra o instalador. Se o Windows avisar, escolha Mais informações e Executar assim mesmo.',
    install3: 'Ache o Corvena na área de trabalho e acelere.',
    gift: 'Presente de boas-vindas',
    giftText: `Crie a conta e ache <b>${writeNumber(welcome.gold, 'pt-BR')} de ouro, ${welcome.gems} diamantes e ${welcome.tickets} <span data-tk>giros</span></b> na caixa de correio. Sem cartão.`,
    kings: 'Reis <em>da estrada</em>',
    kingsLine: 'O ranking de verdade, ao vivo, num só servidor para o mundo todo.',
    rankNote: 'Maior distância no modo Recorde',
    live: 'ao vivo',
    answers: 'Respostas rápidas',
    road: 'A estrada está <em>esperando</em>',
    terms: 'Termos',
    privacy: 'Privacidade',
  },
  questions: [
    ['É grátis mesmo?', 'É. Todos os modos são grátis, e você ganha carros, pinturas e peças dirigindo.'],
    ['Tem anúncio?', 'Nunca no meio da corrida.'],
    [
      'Dá para correr com gente de outros países?',
      'Dá. Todo mundo corre no mesmo servidor. Abra uma sala e mande o código.',
    ],
    ['Em que idiomas ele está?', 'Português, inglês e espanhol. Ele começa no idioma do seu aparelho.'],
    ['O que é pago?', 'Visuais, passes e alguns carros exclusivos, tudo opcional. Dá para ganhar sem gastar nada.'],
    [
      'O app é seguro?',
      'Ele vem só da gente, não lê seus contatos nem suas fotos, e você pode excluir a conta dentro do jogo.',
    ],
    [
      'Roda no meu celular?',
      'Ele é feito para celular barato também: o jogo escolhe os gráficos que o seu desenha liso.',
    ],
    [
      'Continuo de onde parei em outro aparelho?',
      'Continua. Entre com a mesma conta no celular, no PC ou no navegador.',
    ],
  ],
};

/** By the folder of the page. */
export const PAGE_TEXTS = { en: EN, baixar: PT } as const;
