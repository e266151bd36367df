/** Where the device keeps the session. The site's other pages find it there too, without loading the game's client. */
export const TOKEN_KEY = 'tavexo.token';
