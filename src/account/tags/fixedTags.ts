/** The name tags that are written out one by one. A player owns a tag as the item `tag:` and its key. */

export interface TagStyle {
  /** In pt-BR. */
  readonly label: string;
  /** The two ends of the tag's gradient, and the colour of its lettering. */
  readonly from: string;
  readonly to: string;
  readonly ink: string;
}

export type TagColors = Omit<TagStyle, 'label'>;
export type TagTable = Readonly<Record<string, TagStyle>>;

const tag = (label: string, from: string, to: string, ink: string): TagStyle => ({ label, from, to, ink });

/** Roles, memberships, events and secrets. */
export const SINGLE_TAGS: TagTable = {
  ceo: tag('CEO', '#2b2b30', '#000000', '#ffffff'),
  admin: tag('ADMIN', '#ff6b6b', '#c8102e', '#ffffff'),
  sup: tag('SUPORTE', '#2a3a3a', '#14201f', '#9ff3df'),
  pro: tag('PRO', '#6fd0ff', '#1e5bd8', '#ffffff'),
  tester: tag('TESTER', '#5ff2d0', '#14a38b', '#032b22'),
  influencer: tag('INFLUENCIADOR', '#f3c552', '#a8701a', '#1f1404'),
  verif: tag('VERIFICADO', '#5fb4ff', '#1f5fbf', '#ffffff'),
  gt: tag('INFLUENCIADOR', '#2a1d05', '#0d0a04', '#f3c552'),
  supporter: tag('APOIADOR', '#6ff5ae', '#13a05a', '#032b16'),
  clube: tag('CLUBE', '#4b33a8', '#160f3a', '#e2d6ff'),
  pass: tag('PASSE', '#ff7ad9', '#8b3dff', '#ffffff'),
  vip: tag('VIP', '#ffdf8a', '#c9962b', '#2a1c00'),
  s1: tag('S1', '#ff3d9a', '#3dd6ff', '#ffffff'),
  kids26: tag('CRIANÇADA', '#ffd23a', '#ff5fa2', '#2a0a1c'),
  hw26: tag('HALLOWEEN', '#ff8a2a', '#8b3dff', '#ffffff'),
  reiq: tag('REI DO QUADRADÃO', '#ffcf4a', '#d2381f', '#2a0800'),
  ghost: tag('???', '#1a1d24', '#000000', '#cfe9ff'),
  ghostg: tag('???', '#1a0b24', '#000000', '#e8fff6'),
  t333: tag('03:33', '#16202c', '#05070b', '#d6dde6'),
  pros1: tag('PRO S1', '#9fe7ff', '#5b2bd8', '#ffffff'),
  ban: tag('BAN', '#ff4a4a', '#9e0b14', '#ffffff'),
};

/** So long whoever made the largest drift of a night of the meet is its king, and wears `reiq`. */
export const KING_DAYS = 7;

/** For the distance of all runs together, the longest first. */
export const DISTANCE_TAGS: TagTable = {
  km1m: tag('1.000.000 KM', '#ffd978', '#7fe7ff', '#14121c'),
  km900k: tag('900.000 KM', '#c4247a', '#16040e', '#ffd6ec'),
  km800k: tag('800.000 KM', '#13a05a', '#03140c', '#d6ffe9'),
  km700k: tag('700.000 KM', '#a8701a', '#140c02', '#ffe9a8'),
  km600k: tag('600.000 KM', '#1e5bd8', '#08101e', '#dcecff'),
  km500k: tag('500.000 KM', '#3a1a7a', '#0c0a14', '#e8dcff'),
  km400k: tag('400.000 KM', '#ffc9a8', '#a8445f', '#ffffff'),
  km300k: tag('300.000 KM', '#7cf0c4', '#0f6f63', '#ffffff'),
  km200k: tag('200.000 KM', '#ff9ad5', '#7a2bd8', '#ffffff'),
  km100k: tag('100.000 KM', '#c9a8ff', '#4a1fb0', '#ffffff'),
  km50k: tag('50.000 KM', '#7fe7ff', '#3a2bd8', '#ffffff'),
  km10k: tag('10.000 KM', '#ffd36b', '#d9771f', '#2a1400'),
  km1k: tag('1.000 KM', '#e4e8ee', '#7a8494', '#11141a'),
};

/** For achievements, the hardest first. */
export const CONQUEST_TAGS = {
  cqodo: tag('ODÔMETRO', '#9fe7ff', '#1a3a8a', '#ffffff'),
  cqfio: tag('FIO', '#ffb347', '#8a1a1a', '#ffffff'),
  cqagulha: tag('AGULHA', '#e4e8ee', '#3a4660', '#ffffff'),
  cqhorizonte: tag('HORIZONTE', '#ffe08a', '#7a3ad8', '#1b0f33'),
  cqsombra: tag('SOMBRA', '#5b6478', '#06070b', '#cfe9ff'),
  cqlivre: tag('LIVRE', '#8affc7', '#0a5a7a', '#ffffff'),
  cqfolego: tag('FÔLEGO', '#ffd0d0', '#c01e3c', '#ffffff'),
  cqescap: tag('ESCAPISTA', '#ff9de3', '#4a1020', '#ffffff'),
  cqrei: tag('REI', '#fff08a', '#b8801a', '#2a1c00'),
  cqmarca: tag('MARCA', '#d6b0ff', '#2a0f55', '#ffffff'),
  cqsober: tag('SOBERANO', '#e3262f', '#3a0508', '#ffe9a8'),
  cqtopo: tag('TOPO', '#f3c552', '#14121c', '#ffe9a8'),
  cqcem: tag('CEM DIAS', '#8affc7', '#0f3a7a', '#ffffff'),
  cqrelamp: tag('RELÂMPAGO', '#fff08a', '#e06a00', '#2a1400'),
  cqveloz: tag('VELOZ', '#fff08a', '#e06a00', '#2a1400'),
  cqpasse: tag('PASSE 30', '#ff9de3', '#7a2bd8', '#ffffff'),
  cqamb: tag('EMBAIXADOR', '#d6b0ff', '#6a2bd8', '#ffffff'),
  cqlonga: tag('LONGA ESTRADA', '#9fe7ff', '#2a5fd8', '#ffffff'),
  cqvit: tag('VENCEDOR', '#ffe08a', '#c9962b', '#2a1c00'),
  cqrasp: tag('RASPÃO', '#ffb347', '#d9411e', '#2a0c00'),
  cqfuga: tag('FUGITIVO', '#ff6b6b', '#4a1020', '#ffffff'),
  cqnitro: tag('NITRO', '#7fe7ff', '#1e3cf0', '#ffffff'),
  cqcol: tag('COLECIONADOR', '#e4e8ee', '#5a6478', '#11141a'),
  cqfiel: tag('FIEL', '#8affc7', '#0f7a55', '#032b16'),
} satisfies TagTable;

/** Two for each season of the second pass, the latest first: for its last level, and for taking part. */
export const PASSE2_SEASON_TAGS: TagTable = {
  p2gxx: tag('GALÁXIA 100', '#ffe9ff', '#4b1fff', '#0c0626'),
  p2gx: tag('GALÁXIA', '#c9a6ff', '#4b1fff', '#0c0626'),
  p2ifx: tag('INFERNO 100', '#ffe08a', '#d2141e', '#2a0400'),
  p2if: tag('INFERNO', '#ffb03a', '#d2141e', '#2a0400'),
  p2glx: tag('GELO 100', '#ffffff', '#5cc8ff', '#06202e'),
  p2gl: tag('GELO', '#e8fbff', '#5cc8ff', '#06202e'),
  p2tpx: tag('TEMPESTADE 100', '#e9f6ff', '#2a4dff', '#06102a'),
  p2tp: tag('TEMPESTADE', '#7fd4ff', '#2a4dff', '#06102a'),
  p2skx: tag('SAKURA 100', '#ffe9a8', '#ff4fa3', '#3a0a22'),
  p2sk: tag('SAKURA', '#ffc2dd', '#ff4fa3', '#3a0a22'),
};
