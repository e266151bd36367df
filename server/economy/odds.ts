// Drawing by published odds.

/** The row on which a fraction from 0 to 1 falls. Each is as likely as its share in per cent, and they make up 100. */
export function byShare<Row extends { pct: number }>(rows: readonly Row[], fraction: number): Row {
  let left = fraction * 100;
  for (const row of rows) {
    left -= row.pct;
    if (left < 0) return row;
  }
  return rows[rows.length - 1];
}
