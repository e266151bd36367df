// Stands in for the ad network's script, and sends nothing: what it is told stays in `ttq.events`, and in the console.
// It is a plain script, so it imports nothing.
{
  const events: [event: string, data: object][] = [];
  const ttq = {
    events,
    track(event: string, data: object) {
      events.push([event, data]);
      console.info('[ads pixel stand-in]', event, data);
    },
  };
  Object.assign(globalThis, { ttq });
}
