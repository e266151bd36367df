// Shows the team an event before it starts.
import { EVENTS } from '../../../progress/events/eventList';
import { openPreview } from '../../../progress/events/eventPreview';
import { type AdminCommand, AdminError } from '../../adminCommand';

export const eventPreview: AdminCommand = {
  usage: `<${EVENTS.map(({ id }) => id).join('|')}>`,
  about: 'A link that shows the event for a day, on the first device that opens it. "?evpreview=off" ends it there.',
  run(backEnd, [id]) {
    const event = EVENTS.find((each) => each.id === id);
    if (!event) throw new AdminError(`There is no event called "${id ?? ''}".`);
    return [`Open the game with this at the end of its address: /?evpreview=${openPreview(backEnd, event)}`];
  },
};
