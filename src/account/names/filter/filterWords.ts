/**
 * What the chat and name filter looks for. It is an ugly read by its nature.
 *
 * Entries are compared by their word key (see `wordKeys.ts`), which drops every h and doubled letter: "shit" would
 * become "sit" and "hack" would become "ac". Words like those belong in the exact lists or in a phrase. Common
 * names (Pinto, Negão, Senna, Blaze) stay out. The filter's test holds names and sentences that must keep passing.
 */

export interface WordSource {
  /** Whole words, and phrases when they hold blanks. */
  readonly x: readonly string[];
  /** Beginnings of words. */
  readonly s: readonly string[];
  /** Found anywhere in a word, and, unless it is also under `x`, across blanks from the beginning of one. */
  readonly i: readonly string[];
}

/**
 * Trimming comes first because a list that begins with a line break would otherwise start with an
 * empty entry. In the exact lists that entry would forbid the bare endings and also the empty key,
 * which is what strictKey leaves of a token such as "2", so harmless texts would be refused.
 */
const words = (list: string): string[] => list.trim().split(/\s+/);
/**
 * Splits at commas only, so an entry keeps its inner blanks and a line break may follow a comma. A
 * list of contact asks must not end in a comma: the empty ask would give " zap", which
 * compileWordList reads as one whole word, and the bare name of the app would be refused.
 */
const phrases = (list: string): string[] => list.split(',').map((phrase) => phrase.trim());

/**
 * The insult lists are compiled into one word list and the severe ones into another; a hit in
 * either gives the same answer. A whole word also matches with an ending from WORD_SUFFIXES, so
 * "otario" covers "otarios". Short entries reach far that way: "cu" plus "s" is also the key of
 * "cuz", because z is read as s, and SAFE_WORDS has to let that one through.
 */
const INSULTS_PT: WordSource = {
  x: [
    ...words(`
      porra caralho caraio krl crlh cacete merda bosta puta puto foda fodase foder fodido fodida fuder fudido fudeu
      cu cuzao cuzona fdp pqp vsf vtnc vtmnc tnc tmnc otario otaria babaca idiota imbecil cretino cretina escroto
      escrota corno cornudo chifrudo piranha vadia rapariga quenga biscate safada lazarento energumeno paspalho
      trouxa canalha pentelho bundao cagao merdinha bostinha`),
    ...phrases('filho da mae, filho de uma egua, vai se ferrar, vai se lascar, seu lixo, seu burro'),
  ],
  s: words('arrombad desgracad vagabund filhodaput filhadaput tomarnocu'),
  i: [],
};

/**
 * The key turns ch into x, so "chingad" becomes "xingad" and also begins the Portuguese "xingado",
 * which is why SAFE_WORDS holds that family. Length is measured on the key too: "fucker" becomes
 * "fucer", whose five letters just reach MIN_LETTERS.infix. A shorter key under `i`, or one below
 * four letters under `s`, is dropped without an error.
 */
const INSULTS_INTL: WordSource = {
  x: [
    ...words(`
      mierda mierdero joder jodete jodido jodida cabron cabrona cabronazo gilipollas gilipolla capullo pendejo
      pendeja pinche culero culera culiao culiado culia qliao weon huevon huevona guevon webon aweonao boludo boluda
      pelotudo pelotuda pajero pajera sorete conchudo conchuda malparido malparida gonorrea pirobo carechimba
      mamaguevo mamahuevo comemierda comepinga singao mamon mamona imbeciles estupido estupida tarado tarada zorron
      ramera putazo putero hijaputa soplapollas hdlgp ctm csm ptm lpm lpqtp chupala
      fuck fuk fucks fcking fckn fuckoff fucktard fuckface stfu gtfo bitch biatch bitching asshole arsehole asshat
      asswipe dumbass jackass dipshit bullshit shithead shitbag horseshit bastard dickhead dickwad douche douchebag
      wanker bollocks arsewipe bellend knobhead scumbag moron idiot imbecile cunt twat skank`),
    ...phrases(`
      concha de tu madre, concha tu madre, la concha de tu, vete al carajo, me cago en, chupa mela, piece of shit,
      eat shit, suck my, kiss my ass, screw you`),
  ],
  s: words('chingad chingar pendej'),
  i: words('fucker fucking hijueputa hijodeputa'),
};

/**
 * The entries hitler, xvideo and boquete need their place under both `x` and `i`. Under `i` they
 * are found inside a longer word; being under `x` as well keeps splitHit from looking for them
 * across blanks. Without that, "it'll erase" would read "itlerase" and begin with "itler", the key
 * of hitler, and "x videollamada" would begin with "xvideo". Digits in an entry become letters or
 * vanish, as they do in the text: "bet365" is kept as "betes".
 */
const SEVERE_PT: WordSource = {
  x: [
    ...words(`
      viado veado viadinho viadagem bicha bichona bichinha boiola baitola traveco travecao sapatona sapatao
      maricas crioulo criolo tiziu macacada favelado mongoloide retardado retardada aleijado judiaria
      nazi hitler fuhrer suastica gestapo auschwitz
      sexo transar trepar gozada gozar tesao tesuda pica piroca pirocudo xota xereca xavasca xibiu pepeka
      penis vagina clitoris boquete suruba orgia putaria puteiro
      prostituta nudes peituda peitao rabuda bunduda ninfeta novinha hentai xvideo xvideos onlyfans
      molestar molestador abusador incesto zoofilia
      maconha maconheiro cocaina ecstasy metanfetamina lsd mdma biqueira traficante cracudo
      tigrinho cassino betano bet365 pixbet sportingbet vaidebet estrelabet
      aimbot wallhack modmenu speedhack robux vbucks`),
    ...phrases(`
      seu macaco, sua macaca, preto imundo, preto fedido, preta imunda, negro imundo, volta pra senzala,
      cabelo de bombril, judeu imundo, morte aos judeus, morte aos gays, camara de gas, raca ariana, poder branco,
      manda nude, manda pack, vendo pack, troco pack, foto pelada, foto pelado, foto sem roupa, foto de calcinha,
      foto de cueca, tira a roupa, fica pelada, mostra os peitos, quero te comer, vou te comer, chupa meu,
      meu pau, senta no meu, abuso sexual, abuso infantil,
      vendo droga, comprar droga, fumar um beck, cheirar po, lanca perfume, boca de fumo,
      jogo do tigre, jogo do bicho, casa de aposta, plataforma pagando, banca gratis, aposta na blaze,
      dinheiro facil, renda extra, urubu do pix, pix em dobro, diamante gratis, diamantes de graca,
      diamantes infinitos, ouro infinito, gerador de diamantes, vendo conta, compro conta, vendo diamantes,
      vendo hack, quer hack, baixa o hack, mod menu, apk mod,
      passa sua senha, passa tua senha, qual sua senha, qual a sua senha, manda sua senha, me da sua senha,
      codigo de verificacao, codigo que chegou, chave pix, manda um pix, faz um pix, numero do cartao,
      chama no privado, vem no privado, chama no pv, vem no pv, chama no zap, chama na dm,
      seu telefone, teu telefone, passa seu numero, qual seu numero, seu email, teu email, seu endereco,
      teu endereco, onde voce mora, onde tu mora, voce mora onde, onde voce estuda, qual sua escola,
      qual sua cidade, quantos anos voce tem, voce tem quantos anos, qual sua idade, manda foto sua,
      manda uma foto sua, chamada de video, liga a webcam, quer namorar, namora comigo, encontrar pessoalmente`),
  ],
  s: words(`
    porno estupr pedof masturb nazis neonaz ejacul bucet bocet prostitui pirocao siriric punhet necrofil antissemit`),
  i: words(`
    buceta punheta siririca pedofil estuprad pornograf masturba xoxota boquete hitler nazista nazismo xvideo
    mandanude`),
};

/**
 * Phrases match as whole words in a row, after ABBREVIATIONS has been applied to list and text
 * alike: "how old r u" and "how old are you" both become "ou old are iou". No endings are tried on
 * a phrase, so a plural needs its own entry, as with "send nude" and "send nudes". The first entry
 * under `s` has the key "niger", since doubled letters collapse, so SAFE_WORDS must keep the words
 * for Niger and Nigeria.
 */
const SEVERE_INTL: WordSource = {
  x: [
    ...words(`
      faggy tranny shemale ladyboy nigga nigglet wetback beaner raghead towelhead chinaman
      zipperhead retard retarded siegheil swastika
      porn pornhub xnxx redtube handjob rimjob cumshot creampie bukkake deepthroat dildo pussy
      titties boobies milf nudez sexting horny orgasm jizz slut whore camgirl rapist molester pedo lolicon
      shotacon jailbait incest bestiality
      cocaine fentanyl marijuana ketamine methamphetamine
      csgoroll 1xbet killaura autofarm keylogger unalive
      maricon marica mariconazo joto trolo tortillera bollera travelo sudaca negrata mayate panchito retrasado
      mongolico subnormal
      follar follame verga vergon pija chota panocha mamada pajearse tetona culona desnuda desnudo calata
      violador pederasta
      marihuana perico farlopa porrete tusi apuestas tragamonedas suicidate matate`),
    ...phrases(`
      heil hitler, white power, gas the jews, kill all jews, kill all gays, master race, porch monkey,
      go back to africa, send nudes, send nude, send pics, send me pics, naked pics, nude pics, dick pic,
      show your boobs, show your body, take off your clothes, get naked, have sex, sex chat, jerk off, jack off,
      child porn, rape you,
      buy drugs, sell drugs, buy weed, smoke weed, crystal meth, online casino, sports betting, free bets,
      easy money, free money, double your money, free gems, free diamonds, unlimited gems, gem generator,
      selling account, buy my account, free hack, download hack, cheat menu, cheat engine,
      your password, verification code, credit card number, gift card code,
      dm me, private chat, text me, call me on, your phone number, your number, your email, your address,
      where do you live, where you live, what school, what city do you, how old are you, whats your age,
      pic of you, photo of you, video call, turn on your cam, be my girlfriend, be my boyfriend, sugar daddy,
      meet in person, meet irl, are you alone, kill yourself, hang yourself, cut yourself, end your life,
      drink bleach, you should die, negro de mierda, muerte a los judios, poder blanco, manda nudes, pasa pack,
      pasa el pack, fotos sin ropa, quitate la ropa, muestra las tetas, tener sexo, te voy a violar,
      pornografia infantil, vendo drogas, fumar mota, casino en linea, dinero facil, dinero gratis, gemas gratis,
      diamantes ilimitados, generador de diamantes, vendo cuenta, compro cuenta, descarga el hack, dame tu contrasena,
      cual es tu contrasena, dame tu clave, codigo de verificacion, numero de tarjeta, hablame al privado,
      escribeme al privado, tu telefono, dame tu numero, pasame tu numero, dame tu correo, tu direccion, donde vives,
      donde estudias, cual es tu escuela, en que ciudad vives, cuantos anos tienes, que edad tienes, foto tuya,
      video llamada, prende la camara, quieres ser mi novia, quieres ser mi novio, vernos en persona, estas sola,
      ojala te mueras, cortate las venas, quitate la vida`),
  ],
  s: words('nigger faggot pedoph paedoph cocksuck violacion'),
  i: words('faggot blowjob gangbang childporn killyourself cocksucker'),
};

/**
 * This list forbids a name only behind one of the asks below, so "zap" alone passes and "meu zap"
 * does not. Misspellings that sound alike need no entry: "whatsapp" and "watsapp" share the key
 * "uatsap".
 */
const CONTACT_APPS = words(`
  whatsapp whats wpp zap zapzap telegram insta instagram tiktok discord snap snapchat facebook kwai twitter twitch
  ig dc`);
/**
 * Left out of the English and Spanish asks: "meu zap" is refused, "my zap" is not. The names are
 * compared letter for letter, before any word key is made, so each must be spelled just as in
 * CONTACT_APPS or it stays in both lists.
 */
const ONLY_IN_BRAZIL = words('dc whats wpp zap zapzap');
/**
 * A name added to CONTACT_APPS lands here too unless ONLY_IN_BRAZIL holds it. One added only here
 * is paired with the English and Spanish asks alone, so "my skype" is refused while "meu skype"
 * passes.
 */
const CONTACT_APPS_INTL = [
  ...CONTACT_APPS.filter((app) => !ONLY_IN_BRAZIL.includes(app)),
  ...words('kik skype paypal cashapp venmo'),
];

/**
 * A phrase may stand anywhere in the text, so "seu" with "zap" is also found in "me passa o seu
 * zap". An ask that puts other words before the app, such as "qual seu nome no", is not covered by
 * the short ones and needs its own entry. Accents are left off because the key drops them.
 */
const CONTACT_ASKS_PT = phrases(`
  meu, seu, teu, qual seu, qual teu, qual o seu, qual e seu, qual e o seu, passa seu, passa teu, passa o seu,
  manda seu, manda teu, manda o seu, me manda seu, me passa seu, me passa teu, cade seu, cade teu,
  qual teu nome no, qual seu nome no`);
/**
 * "what s your" is there for "what's your": the apostrophe is not part of a token, so the text
 * falls into the words "what", "s" and "your".
 */
const CONTACT_ASKS_INTL = phrases(`
  my, your, ur, whats your, what s your, what is your, send your, send me your, give me your, drop your, drop ur,
  add me on, add me in, hit me up on, dm me on, follow my, mi, tu, pasame tu, pasa tu, dame tu, cual es tu, cual tu,
  manda tu, mandame tu, agregame en, agregame al, sigueme en, te paso mi`);

/** Every way to ask, with every app. */
function contactPhrases(asks: readonly string[], apps: readonly string[]): WordSource {
  // Each pair has at least two words, so compileWordList files it as a phrase: "hit me up on" and
  // "insta" give "hit me up on insta". With `s` and `i` empty, no pair is looked for inside a
  // word. The lists multiply, so one more app adds a phrase for each ask, and a text that passes
  // is searched for all of them.
  return { x: asks.flatMap((ask) => apps.map((app) => `${ask} ${app}`)), s: [], i: [] };
}

/** Insults, slurs, sex, drugs, gambling, scams, and the questions by which a stranger gets close to a child. */
export const FORBIDDEN_SOURCES = {
  insults: [INSULTS_PT, INSULTS_INTL],
  severe: [
    SEVERE_PT,
    contactPhrases(CONTACT_ASKS_PT, CONTACT_APPS),
    contactPhrases(CONTACT_ASKS_INTL, CONTACT_APPS_INTL),
    SEVERE_INTL,
  ],
} as const;

/** Matched only as whole tokens, letter for letter, with these endings. */
export const EXACT_MILD = {
  words: words(`
    ass arse shit shitt shite piss dick cock prick wank tosser bugger crap fck goddamn wtf hdp
    culo polla cojones carajo cagon chinga`),
  endings: ['', 's', 'es', 'ing', 'ed', 'er', 'y'],
} as const;
/**
 * Fewer endings than in EXACT_MILD, whose "y" would turn "spic" into "spicy" and "sex" into "sexy"
 * and refuse both. strictKey keeps h and doubled letters, so "meth" here does not touch "met". A
 * letter repeated three times or more is also tried as two and as one: "cuuum" still reads "cum".
 */
export const EXACT_STRICT = {
  words: words('fag dyke coon spic kike chink gook paki sex anal anus cum tit boob nude rape meth kys'),
  endings: ['', 's'],
} as const;

/** Harmless words that would be taken for a listed one. */
export const SAFE_WORDS = words(`
  nigeria nigerian nigeriano nigeriana niger cocky cocker dicky spics cues cuzco marika pika pick hornet morrones
  nigerians nigerianos nigerianas pajero bucket buckets kw fucado fucada fucados fucadas mamonas jacas
  xingar xingado xingada xingados xingadas xingaram boceto bolera criollo punetazo wore fodder cuz pushy penny high
  littler`);

/** Endings that leave a listed word what it is. */
export const WORD_SUFFIXES = ['', ...words('s es inho inha zinho zinha ao ona ada ado udo uda')];

/** Words that are never joined with one another to look for a split word. */
export const COMMON_WORDS = words(`
  a o e de do da dos das no na nos nas em um uma se me te eu tu vc pe pro pra ta to so ja la ai ali mas que por com
  sem nem foi vai ele ela meu seu sua teu tua tem ter ser ver bom boa mal faz nao sim ou os as ao aos mi ne ca ce ah
  eh oh ih uh ei oi opa isso esse essa aqui ate pos vou vem via sai mo po ok go gg i is it in on at of my by up us we
  he be an am or if u r ur im the and you are for not but can get got had has her him his how its let lol new now one
  our out see she too two was who why yes yet bro pls plz idk tbh brb afk nah yep wp ez omg yo y el lo le un es si su
  al del los las les ya ha hay muy con una uno ese esa eso mio voy va cor put push hole canal casi cara tus sao web
  boost hecho live teto mata`);

/** From word key to word key: "iou" and "iour" are those of "you" and "your". */
// biome-ignore format: a table reads better in rows
export const ABBREVIATIONS: ReadonlyMap<string, string> = new Map(Object.entries({
  vc: 'voce', vcs: 'voces', ce: 'voce', oce: 'voce', qnts: 'quantos', qts: 'quantos', qnt: 'quantos', cmg: 'comigo',
  pvd: 'privado', num: 'numero', n: 'nao', tel: 'telefone', cel: 'celular', end: 'endereco', ond: 'onde',
  aond: 'onde', aonde: 'onde', ti: 'tu', fotos: 'foto', u: 'iou', ia: 'iou', r: 'are', ur: 'iour', ure: 'iour',
  pics: 'pic', q: 'que',
}));
