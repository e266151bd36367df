// A made-up ranking for the boards of a race. At 12.5 km a player is twelfth on it.
const NAMES = ['Tonho', 'Bia Torres', 'Madrugadão_BR', 'Nanda', 'Duda Rocha', 'Nando GT'];

export const RANKING = Array.from({ length: 30 }, (_, n) => ({
  name: NAMES[n % NAMES.length],
  value: Math.round(21_400 * 0.95 ** n),
  vip: n % 4 === 0,
}));
