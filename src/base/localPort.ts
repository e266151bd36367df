/** Where the back end listens unless `PORT` says otherwise, and where code that runs without a page looks for it. */
export const LOCAL_PORT = 8787;
