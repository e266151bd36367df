/** Answers that do not carry the user record name the balances here: gold, gems and tickets. */
export const WALLET_HEADER = 'Wallet';
