// The RAINBOW collection's sale. The page knows the schedule too, but must take the time from here.
import { RAINBOW_S1, rainbowState, rainbowWindow } from '@/cars/owned/rainbowSale';
import { route } from '../http/route';

export const rainbowRoutes = {
  'GET /api/rainbow': route({
    access: 'anyone',
    answersUser: true,
    handle({ now }) {
      const { season, start, end } = RAINBOW_S1;
      const cars = RAINBOW_S1.cars.map((car) => ({
        ...car,
        ...rainbowWindow(car.id),
        state: rainbowState(car.id, now),
      }));
      return { rainbow: { now, season, start, end, cars } };
    },
  }),
};
