import { joinClient } from './client_calls';
import { giveDialogs } from './dialogs';
import type { GuestFacts } from './messages';
import type { PageSide } from './page_side';
import { report } from './reports';
import { standAlone } from './stand_alone';
import { watchWays } from './ways';

/**
 * Runs first in every embedded page. Gives it what an application's web view has and a frame has not: dialogs that
 * wait, windows, handlers of the client, and a history of its own.
 */
function start(facts: GuestFacts): void {
  const view = window.name;
  const channel = new MessageChannel();
  window.parent.postMessage({ guest: view }, '*', [channel.port2]);

  const page: PageSide = {
    facts,
    say: (message) => channel.port1.postMessage(message),
    ask(kind, text, value = '') {
      const request = new XMLHttpRequest();
      request.open('POST', `${location.origin}/_guest/ask`, false);
      try {
        request.send(JSON.stringify({ view, kind, text, value }));
        return JSON.parse(request.responseText);
      } catch {
        return null;
      }
    },
    realAddress(url) {
      const full = new URL(url, document.baseURI).href;
      return facts.site && full.startsWith(`${location.origin}/`)
        ? facts.site + full.slice(location.origin.length)
        : full;
    },
  };
  standAlone(page);
  giveDialogs(page);
  watchWays(page);
  joinClient(page, channel.port1);
  report(page);
}

const facts: GuestFacts = JSON.parse(document.currentScript!.dataset.facts!);
document.currentScript!.remove();
// A frame inside of the embedded page is that page's own affair.
if (window.parent === window.top) start(facts);
