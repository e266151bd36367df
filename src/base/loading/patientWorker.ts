/**
 * A phone that changes from Wi-Fi to mobile loses the requests that are on their way. A worker whose script was among
 * them is started again, and is sent its orders once more.
 */
import { TRY_AGAIN_AFTER_MS } from './patientImport';

export interface PatientWorker<Order> {
  send(order: Order): void;
  end(): void;
}

/** Once a script could not be had at all, those after it are asked for only once, until a worker answers. */
let isLineDead = false;

/** @param hear is told null when the script has broken or cannot be had; the worker still has to be ended */
export function patientWorker<Order, Answer>(
  start: () => Worker,
  hear: (answer: Answer | null) => void,
): PatientWorker<Order> {
  const pausesMs = isLineDead ? [] : [...TRY_AGAIN_AFTER_MS];
  const orders: Order[] = [];
  let restart: ReturnType<typeof setTimeout> | undefined;

  function begin(): Worker {
    const started = start();
    started.onmessage = ({ data }: MessageEvent<Answer>) => {
      isLineDead = false;
      hear(data);
    };
    started.onerror = (event) => {
      // A script that came and broke says why.
      const isLost = !('message' in event);
      const pauseMs = isLost ? pausesMs.shift() : undefined;
      if (pauseMs === undefined) {
        isLineDead = isLost;
        return hear(null);
      }
      restart = setTimeout(() => {
        worker = begin();
      }, pauseMs);
    };
    for (const order of orders) started.postMessage(order);
    return started;
  }

  let worker = begin();
  return {
    send(order) {
      orders.push(order);
      worker.postMessage(order);
    },
    end() {
      clearTimeout(restart);
      worker.terminate();
    },
  };
}
