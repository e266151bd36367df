// Players of a benchmark, or its server, in a process of their own, which are told over the channel to it what to do.
import { type ChildProcess, fork } from 'node:child_process';
import { once } from 'node:events';

type Work = Record<string, (argument: never) => Promise<unknown>>;

export class CrowdProcess<Tasks extends Work> {
  private constructor(private readonly process: ChildProcess) {}

  /** @param program a module beside this one; players get the server's address */
  static async gather<Tasks extends Work>(program: string, url = '', settings = {}): Promise<CrowdProcess<Tasks>> {
    const env = { ...process.env, ...settings };
    const crowd = new CrowdProcess<Tasks>(
      fork(new URL(program, import.meta.url), [url], { execArgv: ['--import', 'tsx'], env }),
    );
    await once(crowd.process, 'message');
    return crowd;
  }

  async ask<Task extends keyof Tasks & string>(
    task: Task,
    argument: Parameters<Tasks[Task]>[0],
  ): Promise<Awaited<ReturnType<Tasks[Task]>>> {
    this.process.send([task, argument]);
    return (await once(this.process, 'message'))[0];
  }

  end(): void {
    this.process.kill();
  }
}

/** The far end of the channel: does what it is asked, one after the other. */
export function serveTasks(tasks: Work): void {
  process.on('message', async ([task, argument]: [string, never]) => {
    process.send?.((await tasks[task](argument)) ?? null);
  });
  process.send?.('ready');
}

/** The share of a core that this process takes meanwhile, in per cent. */
export async function coreShare(work: Promise<unknown>): Promise<number> {
  const [cpu, start] = [process.cpuUsage(), performance.now()];
  await work;
  const { user, system } = process.cpuUsage(cpu);
  return (user + system) / 10 / (performance.now() - start);
}
