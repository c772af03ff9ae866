import { servePracticeSite } from '../../practice/sites/practice_site';

const usualPort = 21_010;

/** Runs until the process ends. */
export async function servePages(port = usualPort): Promise<void> {
  const site = await servePracticeSite(port);
  console.info(`A friendly page:  http://localhost:${site.port}/shop
A hostile one:    http://localhost:${site.port}/hostile
Ctrl-C ends them.`);
}
