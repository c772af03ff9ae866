/*
 * Starts one notes server and hands it to servePracticeNode, which listens on the port and then
 * reads typed words. A trouble word assigns its changes to the server, while an event word runs a
 * function on that same server, so both act on what the app is talking to.
 */
import { NotesServer } from '../services/notes_server';
import { servePracticeNode } from './serve_practice_node';

const usualPort = 21_009;

/** Runs a server for shared notes until the process ends. */
export async function serveNotes(port = usualPort): Promise<void> {
  const server = new NotesServer();
  await servePracticeNode(server, port, {
    greeting: 'A server for shared notes listens. It forgets them when it ends.',
    settings: ['NOTES_API_URL'],
    troubles: {
      busy: {
        means: 'refuses everybody, as one does that has too much to do',
        changes: { faults: { push: { status: 429 }, pull: { status: 429 } } },
      },
      missing: {
        means: 'keeps no notes',
        changes: { faults: { push: { status: 404 }, pull: { status: 404 } } },
      },
      mute: { means: 'takes notes and never says so', changes: { faults: { push: { losesAnswer: true } } } },
    },
    events: {
      notes: {
        means: 'it says how many notes it holds',
        // The count is read when the word is typed, not when the server starts.
        run: () => `It holds ${server.recordCount} notes, and can read none of them.`,
      },
      forget: {
        means: 'it forgets all notes',
        run() {
          server.forgetAll();
          return 'It has forgotten all notes.';
        },
      },
    },
  });
}
