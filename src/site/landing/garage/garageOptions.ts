/** What the landing page's garage offers, with the names in both languages of the page. */
import { isEnglish } from '../landingTexts';

/**
 * English comes first and Portuguese second, and whatever reads a pair goes by that order alone.
 * Both are strings, so a swapped entry still compiles and shows up as the wrong language on the
 * page.
 */
type Names = readonly [en: string, pt: string];

/**
 * With isEnglish set, ['Silver', 'Prata'] gives 'Silver', otherwise 'Prata'. The tables keep both
 * texts, and the panel calls this when it builds its markup, labels and picture descriptions.
 */
export const inLanguage = ([en, pt]: Names): string => (isEnglish ? en : pt);

/**
 * One button in a row. The fixed tables use this shape, and so do the options that the panel makes
 * for the parts of the current car, whose two names are then the same text twice because the
 * language has already been picked.
 */
export interface GarageOption {
  /**
   * Travels as text: the panel writes it to the button's data-v, compares it with the stored
   * choice and hands it to the 3D view. It has to be unique within its row, and also across PAINTS
   * and SPECIAL together, because both rows show the one stored paint and a shared id would mark
   * two buttons as pressed. For wheels it is part of a file name too, so 'mesh3' asks for a file
   * that ends in '-mesh3.bin'.
   */
  id: string;
  /**
   * On a chip this is the visible text. On a swatch it becomes the aria-label and title, after the
   * row's prefix if there is one.
   */
  names: Names;
  /** Of a swatch: a colour or a gradient. */
  swatch?: string;
}

// biome-ignore format: a table
export const CARS = [
  { id: 'falke8', paint: 'white', title: 'Falke A8 Imperial',
    subtitle: ['From the video', 'O carro do vídeo'],
    alt: ['White Falke A8 Imperial, the car from the video, in the game garage', 'Falke A8 Imperial branco, o carro do vídeo, na garagem do jogo'] },
  { id: 'vento', paint: 'black', title: 'Vento A10',
    subtitle: ['Supercar', 'Superesportivo'],
    alt: ['Black Vento A10 in the game garage', 'Vento A10 preto na garagem do jogo'] },
  { id: 'desafio', paint: 'red', title: 'Desafio V8',
    subtitle: ['American muscle', 'Muscle americano'],
    alt: ['Red Desafio V8 in the game garage', 'Desafio V8 vermelho na garagem do jogo'] },
] as const;

// biome-ignore format: a table
export const PAINTS: readonly GarageOption[] = [
  { id: 'white',  names: ['Ice White', 'Branco Gelo'],             swatch: '#eeeeea' },
  { id: 'black',  names: ['Black', 'Preto'],                       swatch: '#141518' },
  { id: 'silver', names: ['Silver', 'Prata'],                      swatch: '#a9adb3' },
  { id: 'arctic', names: ['Arctic Gray', 'Cinza Ártico'],          swatch: '#7f8891' },
  { id: 'purple', names: ['Night Purple', 'Roxo Corvena'],         swatch: '#6a2bd9' },
  { id: 'navy',   names: ['Navy', 'Azul Marinho'],                 swatch: '#101d45' },
  { id: 'blue',   names: ['Track Blue', 'Azul Pista'],             swatch: '#1e5bd8' },
  { id: 'sky',    names: ['Sky Blue', 'Azul Céu'],                 swatch: '#3fb6ff' },
  { id: 'red',    names: ['Racing Red', 'Vermelho Corrida'],       swatch: '#c8102e' },
  { id: 'wine',   names: ['Wine', 'Vinho'],                        swatch: '#5e0f1f' },
  { id: 'lava',   names: ['Lava Orange', 'Laranja Lava'],          swatch: '#ff5a1f' },
  { id: 'yellow', names: ['Solar Yellow', 'Amarelo Solar'],        swatch: '#ffc20e' },
  { id: 'lime',   names: ['Lime', 'Verde Lima'],                   swatch: '#6bd425' },
  { id: 'green',  names: ['British Green', 'Verde Britânico'],     swatch: '#0f3d2a' },
  { id: 'pink',   names: ['Neon Pink', 'Rosa Neon'],               swatch: '#ff3d8e' },
  { id: 'gold',   names: ['Classic Gold', 'Dourado Clássico'],     swatch: 'linear-gradient(135deg, #d9a94f, #7d5420)' },
];

// biome-ignore format: a table
export const SPECIAL: readonly GarageOption[] = [
  { id: 'pearl',     names: ['Pearl', 'Pérola'],                                   swatch: 'linear-gradient(135deg, #fff, #d8f6ff 45%, #f3dcf6)' },
  { id: 'chrome',    names: ['Black Chrome · VIP', 'Cromado preto · VIP'],         swatch: 'linear-gradient(135deg, #565b63, #dfe4ea 45%, #4b5058)' },
  { id: 'chrome2',   names: ['Mirror Chrome · VIP', 'Cromado espelho · VIP'],      swatch: 'linear-gradient(135deg, #9aa1ab, #fff 45%, #a7aeb8)' },
  { id: 'chameleon', names: ['Chameleon · VIP', 'Camaleão · VIP'],                 swatch: 'linear-gradient(135deg, #5b34e6, #14b8a6 50%, #d6249f)' },
  { id: 'rgb',       names: ['RGB · VIP', 'RGB · VIP'],                            swatch: 'conic-gradient(#ff2a3a, #ffc20e, #3dff6a, #33ccff, #a040ff, #ff2a3a)' },
  { id: 'matte',     names: ['Matte Black · VIP', 'Preto fosco · VIP'],            swatch: '#18191b' },
];

// biome-ignore format: a table
export const RIM_LIST: readonly GarageOption[] = [
  { id: 'stock',   names: ['Stock', 'Original'] },
  { id: 'split10', names: ['Split 10', 'Duplo 10'] },
  { id: 'star5',   names: ['Deep Star 5', 'Estrela 5 funda'] },
  { id: 'deep3',   names: ['Deep 3-Spoke', '3 raios tala funda'] },
  { id: 'blade',   names: ['Blade', 'Lâmina'] },
  { id: 'mesh3',   names: ['3-Piece Mesh', 'Colmeia 3 peças'] },
  { id: 'steelie', names: ['8-Hole Steelie', 'Oito furos'] },
  { id: 'multi',   names: ['Thin Spoke', 'Raios finos'] },
  { id: 'twin',    names: ['V-Spoke', 'Raios em V'] },
  { id: 'rally',   names: ['Wide 5-Spoke', '5 raios largos'] },
  { id: 'mesh',    names: ['Mesh', 'Trançada'] },
  { id: 'turbine', names: ['Turbine', 'Turbina'] },
  { id: 'hubcap',  names: ['Classic Hubcap', 'Calota clássica'] },
];

/**
 * The place in the table becomes the id, so the order of the rows is part of their meaning: 'Blue'
 * is the third entry of NEONS and gets '2'. The panel relies on this in two ways, as it turns the
 * id back into an index to find the colour and starts with fixed ids such as laser '2', which is
 * Violet. A new colour therefore belongs at the end. An entry without a colour keeps an undefined
 * swatch, which the panel reads as switched off. Colours have to be written as '#rrggbb', because
 * they are parsed as one hexadecimal number.
 */
const numbered = (rows: readonly (readonly [en: string, pt: string, colour?: string])[]): GarageOption[] =>
  rows.map(([en, pt, swatch], id) => ({ id: String(id), names: [en, pt], swatch }));

// biome-ignore format: a table
export const RIM_COLORS = numbered([
  ['Black', 'Preto', '#1a1b1e'], ['Silver', 'Prata', '#c0c4ca'], ['Graphite', 'Grafite', '#44484f'],
  ['White', 'Branco', '#e8e8e6'], ['Bronze', 'Bronze', '#8a6a3a'], ['Gold', 'Dourado', '#c9a227'],
  ['Red', 'Vermelho', '#c8102e'], ['Blue', 'Azul', '#1e5bd8'], ['Purple', 'Roxo', '#6a2bd9'], ['Green', 'Verde', '#6bd425'],
]);

// biome-ignore format: a table
export const NEONS = numbered([
  ['Off', 'Desligado'], ['Purple', 'Roxo', '#a040ff'], ['Blue', 'Azul', '#33ccff'], ['Pink', 'Rosa', '#ff3d8e'],
  ['Green', 'Verde', '#3dff6a'], ['Red', 'Vermelho', '#ff2a3a'], ['Yellow', 'Amarelo', '#ffc20e'], ['White', 'Branco', '#e8f0ff'],
]);

// biome-ignore format: a table
export const LASERS = numbered([
  ['Off', 'Desligado'], ['Red', 'Vermelho', '#ff1424'], ['Violet', 'Violeta', '#a447ff'],
  ['Green', 'Verde', '#2bff4e'], ['Blue', 'Azul', '#2a7dff'],
]);

/**
 * These ids are also the keys of the glass finishes in the 3D view, so a tint added here needs an
 * entry there. 'dark' is what both the panel and the view start with.
 */
export const TINTS: readonly GarageOption[] = [
  { id: 'clear', names: ['Light', 'Claro'] },
  { id: 'dark', names: ['Dark', 'Escuro'] },
  { id: 'limo', names: ['Limo', 'Limusine'] },
];

/**
 * Numbered, so stock is '0' and lowered is '1'. The panel tests for '1' when it tells the view to
 * lower the car, so the two must keep their places.
 */
export const HEIGHTS = numbered([
  ['Stock', 'Original'],
  ['Lowered', 'Rebaixado'],
]);

/** The two that every part row may have: no part of its own, and the car's factory part. */
export const PART_BASE: Names = ['Stock', 'Original'];
/**
 * Shown for the option id 'stock', while PART_BASE is shown for 'base'. The two differ in where
 * they come from: 'base' is put in front by the panel and stands for no part file at all, whereas
 * 'stock' is one of the ids in the car's own list and is fetched like the other parts.
 */
export const PART_FACTORY: Names = ['Factory', 'De fábrica'];

// biome-ignore format: a table
export const PART_NAMES: Readonly<Record<string, Readonly<Record<string, Names>>>> = {
  wing: {
    none: ['None', 'Sem'], duck: ['Ducktail', 'Ducktail'], lip: ['Lip', 'Lip'], hoop: ['Hoop', 'Arco'], gt: ['GT Wing', 'Asa GT'],
    pedestal: ['Low Pedestal', 'Pedestal baixo'], roof: ['Hatch Roof', 'Teto hatch'], sedan: ['Track Sedan', 'Sedã de pista'],
    swan: ['Swan Neck', 'Pescoço de cisne'], roof2: ['Twin Roof Blade', 'Teto lâmina dupla'], active: ['Active Wing', 'Asa ativa'],
    triple: ['Triple Plane', 'Asa 3 planos'],
  },
  bumperF: {
    sport: ['Sport', 'Esportivo'], track: ['Track', 'Pista'], triple: ['3 Intakes', '3 entradas'],
    lipline: ['Lip Line', 'Lip com friso'], jdm: ['Wide Intercooler', 'Largo intercooler'],
  },
  bumperR: { sport: ['Sport', 'Esportivo'], track: ['Track', 'Pista'] },
  skirts: { sport: ['Sport', 'Esportivas'], kit: ['Wide Kit', 'Kit largo'] },
  hood: {
    vents: ['Vented', 'Com saídas'], scoop: ['Scoop', 'Com tomada'], open: ['Open', 'Aberto'],
    engine: ['Exposed Engine', 'Motor à mostra'], blower: ['Triple Blower', 'Blower 3 bocas'],
  },
  exhaust: {
    dual: ['Dual Side', 'Duplo lateral'], center: ['Center', 'Central'], quad: ['Quad', '4 saídas'], oval: ['Oval', 'Oval'],
    big: ['Big Bore', 'Bocão'], hoodmini: ['Short Hood Stack', 'Curto no capô'], hood: ['Hood Stack', 'Saída no capô'],
    side: ['Side Pipes', 'Lateral com fogo'],
  },
  mirrors: { race: ['Race', 'Corrida'], aero: ['Aero', 'Aerodinâmico'], chrome: ['Classic Chrome', 'Clássico cromado'] },
  caliperColor: {
    red: ['Red', 'Vermelhas'], yellow: ['Yellow', 'Amarelas'], blue: ['Blue', 'Azuis'], lime: ['Green', 'Verdes'],
    purple: ['Purple', 'Roxas'], lava: ['Orange', 'Laranja'], silver: ['Silver', 'Prata'], black: ['Black', 'Pretas'],
  },
};

/** Swatches have no words on them: what a screen reader hears for those of the calipers. */
export const CALIPERS = { base: ['Stock calipers', 'Pinças originais'], prefix: ['Calipers', 'Pinças'] } as const;

/**
 * Colours for the buttons alone; the calipers on the car take theirs from the file of the chosen
 * part. The keys match those of caliperColor in PART_NAMES. An id that is missing here, as 'base'
 * is, gets no swatch and is drawn as the crossed-out button.
 */
export const CALIPER_HEX: Readonly<Record<string, string>> = {
  red: '#c81d25',
  yellow: '#f2c318',
  blue: '#1e5bd8',
  lime: '#6bd425',
  purple: '#6a2bd9',
  lava: '#ff5a1f',
  silver: '#c0c4ca',
  black: '#1a1b1e',
};

/** The side from which a part is seen best; the others are seen from the side. */
export const PART_VIEW: Readonly<Record<string, 'front' | 'rear'>> = {
  wing: 'rear',
  bumperF: 'front',
  bumperR: 'rear',
  mirrors: 'front',
  hood: 'front',
  exhaust: 'rear',
};

/**
 * Describes a row without holding its state. The panel keeps the chosen value elsewhere and finds
 * it again through the id.
 */
export interface GarageRow {
  /**
   * Used for the element id 'row-…', for data-row and for finding the code that handles a click.
   * An id that does not start with 'part-' needs a handler of the same name in the panel's CHOOSE
   * and, apart from 'special', a field of the same name in its choice.
   */
  id: string;
  /**
   * Stands above the buttons, followed by the name of the option that is chosen at the moment.
   */
  label: Names;
  /** Buttons with words, swatches of colour, or swatches that glow. */
  kind: 'chip' | 'swatch' | 'glow';
  /** What a screen reader hears before a swatch's name. */
  prefix?: Names;
  /** Those of a part depend on the car. */
  options?: readonly GarageOption[];
}

/**
 * The prefix has to stay equal to the panel's PART_ROW, which cuts it off again to get the slot:
 * 'hood' becomes 'part-hood' and is read back as 'hood'. The key is therefore the same word that
 * PART_NAMES, PART_VIEW and the list of parts per car use. Options are left out because they are
 * filled in for the car on show.
 */
const part = (key: string, label: Names, kind: GarageRow['kind'] = 'chip'): GarageRow => ({
  id: `part-${key}`,
  label,
  kind,
});

// biome-ignore format: a table
export const TABS: readonly { id: string; title: Names; rows: readonly GarageRow[] }[] = [
  { id: 'paint', title: ['Paint', 'Pintura'], rows: [
    { id: 'paint', label: ['Color', 'Cor'], kind: 'swatch', options: PAINTS },
    { id: 'special', label: ['Special', 'Especiais'], kind: 'swatch', options: SPECIAL },
  ] },
  { id: 'rims', title: ['Wheels', 'Rodas'], rows: [
    { id: 'rim', label: ['Design', 'Desenho'], kind: 'chip', options: RIM_LIST },
    { id: 'rimc', label: ['Wheel color', 'Cor da roda'], kind: 'swatch', prefix: ['Wheel', 'Roda'], options: RIM_COLORS },
    part('caliperColor', ['Calipers', 'Pinças'], 'swatch'),
  ] },
  { id: 'kit', title: ['Body kit', 'Kit'], rows: [
    part('bumperF', ['Front bumper', 'Para-choque dianteiro']),
    part('bumperR', ['Rear bumper', 'Para-choque traseiro']),
    part('skirts', ['Side skirts', 'Saias laterais']),
    part('mirrors', ['Mirrors', 'Retrovisores']),
  ] },
  { id: 'aero', title: ['Aero', 'Aero'], rows: [part('wing', ['Wing', 'Aerofólio']), part('hood', ['Hood', 'Capô'])] },
  { id: 'exhaust', title: ['Exhaust', 'Escape'], rows: [part('exhaust', ['Tips', 'Ponteiras'])] },
  { id: 'lights', title: ['Lights', 'Luzes'], rows: [
    { id: 'neon', label: ['Underglow', 'Neon'], kind: 'glow', prefix: ['Neon', 'Neon'], options: NEONS },
    { id: 'laser', label: ['Headlight laser', 'Laser no farol'], kind: 'glow', prefix: ['Laser', 'Laser'], options: LASERS },
  ] },
  { id: 'extras', title: ['Extras', 'Extras'], rows: [
    { id: 'tint', label: ['Window tint', 'Vidros'], kind: 'chip', options: TINTS },
    { id: 'low', label: ['Ride height', 'Altura'], kind: 'chip', options: HEIGHTS },
  ] },
];
