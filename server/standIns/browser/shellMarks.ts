// By these marks in the user agent the game and its server know their apps.
export const SHELL_MARKS: Readonly<Record<string, string>> = {
  android: 'CorvenaApp',
  play: 'CorvenaApp CorvenaPlay',
  ios: 'CorvenaApp CorvenaIOS',
};
