import { expect, test } from '../support/client';
import { argumentsFor } from '../support/route_arguments';

/** They are gone through by every other scenario. */
const starts = new Set(['/', '/ad', '/index', '/index2']);
/** Nothing on them but a page of the service, a camera or a film, none of which speaks. */
const silent = new Set(['/live', '/my/webcustomer', '/web', '/my/scan']);
const shares = 4;

for (let share = 0; share < shares; share++)
  test(`a service that breaks off, takes its time or sends everybody away leaves no page blank or waiting (${share + 1} of ${shares})`, async ({
    client,
    page,
    phone,
    service,
  }) => {
    test.slow();
    await client.openHome(page);
    const given = await argumentsFor(service);
    const names = (await phone.routes()).filter((name) => !starts.has(name) && !silent.has(name));
    for (const rule of [{ cut: true }, { delay: 1500 }, { code: -6 }]) {
      await service.rule({ path: '/*', ...rule });
      for (const name of names.filter((_, at) => at % shares === share)) {
        await phone.open(name, given[name]);
        // A page that has nothing to show may have led back by itself: then there is nothing to read.
        const speaks = () =>
          page.evaluate((name) => {
            // The dialog that offers to sign in again may lie over it.
            const own = document.querySelector(`[data-entry="${name}"]`);
            if (!own) return true;
            const waits = [...own.querySelectorAll('[role="status"]')].some(
              (one) => one.checkVisibility() && /^加载中/.test(one.ariaLabel ?? one.textContent),
            );
            return own.textContent.trim() !== '' && !waits;
          }, name);
        await expect.poll(speaks, { message: `${name} says something`, timeout: 15_000 }).toBe(true);
        await phone.home();
      }
      await service.clearRules();
    }
  });
