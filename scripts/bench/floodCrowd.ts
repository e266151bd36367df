// A hostile line, in a process of its own: it asks for the same on hundreds of connections, each as fast as it is answered.
import { Agent, request } from 'node:http';
import { serveTasks } from './CrowdProcess';

export interface Flood {
  path: string;
  /** Of a POST; a GET has none. */
  body?: string;
}

export type FloodWork = {
  /** Answers how often it was answered. */
  flood(order: Flood & { from: string; seconds: number }): Promise<number>;
};

const CONNECTIONS = 300;
const [url] = process.argv.slice(2);
const agent = new Agent({ keepAlive: true });

function ask({ path, body }: Flood, headers: Record<string, string>): Promise<void> {
  return new Promise((resolve, reject) => {
    const asked = request(url + path, { agent, method: body ? 'POST' : 'GET', headers }, (answer) =>
      answer.resume().on('end', resolve),
    );
    asked.on('error', reject).end(body);
  });
}

serveTasks({
  async flood({ from, seconds, ...asked }) {
    const end = performance.now() + seconds * 1000;
    let answers = 0;
    const askOn = async () => {
      for (; performance.now() < end; answers++) await ask(asked, { 'X-Forwarded-For': from });
    };
    await Promise.all(Array.from({ length: CONNECTIONS }, askOn));
    return answers;
  },
} satisfies FloodWork);
