/** What a haunted road adds to the gauges: a share of the rev range, and km/h. Everything that shows them adds it. */
export const gaugeJitter = { rpm: 0, kmh: 0 };
