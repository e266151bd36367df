/** What whoever runs the server can mend. `npm start` and the admin tool end with its one sentence, without a stack. */
export class SetupFault extends Error {
  override readonly name = 'SetupFault';
}
