/*
 * Tests embedded web views from both sides: what a page inside may do and see, and what the client
 * hears of it. `serve` decides what a test site answers, `load` puts an address into the view kept
 * as `window.view`, and the view's events collect in `window.stage.events`, which `heard` polls.
 * `run` evaluates script inside the embedded page, while `guest` reaches its elements through the
 * frame. The sites' own lists of requests show what was really fetched, and how often.
 */
import type { Page } from '@playwright/test';
import { expect, type Site, test } from './support/stage';

const serve = (site: Site, pages: Record<string, string>) => {
  // An entry that starts with "http" is a redirect to that address, a path without an entry gives
  // a 404 with a readable heading, and anything else is a page. The query is cut off before the
  // lookup, so `/a?b=1` finds `/a`.
  site.answer = (request, response) => {
    const page = pages[request.url!.split('?')[0]!];
    if (page?.startsWith('http')) return void response.writeHead(302, { location: page }).end();
    // Every page forbids being framed, although the view shows it in an iframe. The tests
    // therefore also need the view to display pages that send this header.
    response.writeHead(page === undefined ? 404 : 200, {
      'content-type': 'text/html; charset=utf-8',
      'x-frame-options': 'DENY',
    });
    response.end(page === undefined ? '<h1>没有这个页面</h1>' : `<!doctype html>${page}`);
  };
};

const load = (page: Page, url: string) =>
  page.evaluate((url) => {
    // Opens a view only if the test has none yet. A view that a test opened with its own options
    // is kept, along with its handlers and its history.
    window.view ??= window.stage.open();
    window.stage.show(window.view);
    window.view.load(url);
  }, url);

const events = (page: Page) => page.evaluate(() => window.stage.events);
/**
 * The list is never emptied, so an older event of the same name satisfies this as well. Tests that
 * need a new one have to ask for a value that did not occur before, such as another address.
 */
const heard = (page: Page, name: string, value: unknown = expect.anything()) =>
  expect.poll(() => events(page)).toContainEqual([name, value]);
const run = (page: Page, script: string) => page.evaluate((script) => window.view.evaluate(script), script);
const guest = (page: Page) => page.frameLocator('iframe');

test('a page tells how it loads, and its script waits for the answers to its dialogs', async ({
  page,
  stage: _,
  sites: [site],
}) => {
  // The array becomes text joined by commas, which gives the `true,阿帆,Sail/1` expected below. The
  // script cannot reach that line's end until both dialogs are answered.
  serve(site, {
    '/': `<title>甲</title><p></p><script>
      console.warn('开始', { n: 1 });
      document.querySelector('p').textContent = [confirm('走吗？'), prompt('名字', '小云'), navigator.userAgent];
    </script>`,
  });
  await page.evaluate((url) => {
    // The answer comes 300 ms late through a promise, so the script inside has to stand still
    // until it is there.
    const late = (answer: boolean) => new Promise<boolean>((done) => setTimeout(() => done(answer), 300));
    window.view = window.stage.open({ userAgent: 'Sail/1', confirm: () => late(true) });
    window.stage.show(window.view);
    window.view.load(url);
  }, `${site.origin}/`);
  // The client left this one to the phone.
  await page.getByRole('textbox', { name: '名字' }).fill('阿帆');
  // With the prompt still open the script has not finished, and so the page may not count as
  // loaded.
  expect(await events(page)).not.toContainEqual(['stop', expect.anything()]);
  await page.getByRole('button', { name: '确定' }).tap();
  await expect(guest(page).locator('p')).toHaveText('true,阿帆,Sail/1');

  await heard(page, 'stop', `${site.origin}/`);
  const told = await events(page);
  expect(told[0]).toEqual(['start', `${site.origin}/`]);
  expect(told).toContainEqual(['title', '甲']);
  expect(told).toContainEqual(['console', { level: 'warn', text: '开始 {"n":1}' }]);
  const steps = told.filter(([name]) => name === 'progress').map(([, percent]) => percent as number);
  // The sorted copy equals the original only if no step goes down; equal neighbours are allowed.
  // Sorting needs the comparison, as numbers would otherwise be ordered as text, with 100 before
  // 20.
  expect(steps).toEqual([...steps].sort((a, b) => a - b));
  expect(steps.at(-1)).toBe(100);
});

test('whoever thinks about a question of the page for long finds it there afterwards', async ({
  page,
  stage: _,
  sites: [site],
}) => {
  serve(site, { '/': '甲' });
  await load(page, `${site.origin}/`);
  await heard(page, 'stop');
  // Its answer comes just before the page would count as gone, and the page has much to do then.
  const asking = `setTimeout(() => {
    document.title = confirm('走吗？');
    for (const end = Date.now() + 3000; Date.now() < end; );
  })`;
  await run(page, asking);
  await expect(page.getByText('走吗？')).toBeVisible();
  // Asked while the dialog is open and awaited only after it is answered, so this question stays
  // pending for more than eleven seconds. The title is text, hence 'true' in quotes.
  const title = run(page, 'document.title');
  await page.waitForTimeout(8500);
  await page.getByRole('button', { name: '确定' }).tap();
  expect(await title).toBe('true');
});

test('a page lives on while it is hidden or shown elsewhere', async ({ page, stage: _, sites: [site] }) => {
  serve(site, { '/game': '<script>let ticks = 0; setInterval(() => ticks++, 20)</script>游戏' });
  await page.evaluate((url) => {
    window.view = window.stage.open();
    // Loaded before the view is shown anywhere, so the page also has to start while it is hidden.
    window.view.load(url);
  }, `${site.origin}/game`);
  await heard(page, 'stop');
  let ticks = 0;
  for (const place of ['upper', 'lower', undefined, 'upper'] as const) {
    // An undefined place passes no view either, which leaves both places empty while the counter
    // has to go on.
    await page.evaluate((place) => window.stage.show(place && window.view, place), place);
    const counted = () => run(page, 'ticks') as Promise<number>;
    await expect.poll(counted).toBeGreaterThan(ticks + 2);
    ticks = await counted();
  }
  await expect(guest(page).getByText('游戏')).toBeVisible();
  // A page that was loaded again would count up as well, starting from zero; the single request
  // shows that it is still the first one.
  expect(site.asked.filter((one) => one === 'GET /game')).toHaveLength(1);
});

test('a page reaches neither the host, nor the client, nor other programs of this computer', async ({
  page,
  stage: _,
  sites: [site, , secret],
}) => {
  serve(site, { '/': '恶意' });
  serve(secret, { '/': '内部' });
  await load(page, `${site.origin}/`);
  await heard(page, 'stop');
  const { origin } = new URL(page.url());
  // Each attempt becomes a text, either its result or the word for a refusal, so that one failure
  // does not end the others.
  const tries = `(async () => {
    const outcome = async (work) => { try { return String(await work()) } catch { return '拒绝' } };
    return [
      await outcome(async () => (await fetch('${origin}/')).status),
      await outcome(async () => (await fetch('${origin}/_host/file/documents/a', { method: 'PUT', body: 'x' })).status),
      await outcome(() => new Promise((open, fail) => {
        const socket = new WebSocket('${origin.replace('http', 'ws')}/_host/link');
        socket.onopen = open;
        socket.onerror = fail;
      })),
      await outcome(() => top.document.title),
      await outcome(() => { top.location = 'about:blank'; return top.document.title; }),
      await outcome(async () => (await (await fetch(location.origin + '//${new URL(secret.origin).host}/')).text())),
    ];
  })()`;
  // The last attempt asks the page's own origin for a path that begins with two slashes and names
  // the other program. It has to be answered by the site itself, with its 404 page, and not be
  // taken for another host.
  expect(await run(page, tries)).toEqual([
    '拒绝',
    '拒绝',
    '拒绝',
    '拒绝',
    '拒绝',
    expect.stringContaining('没有这个页面'),
  ]);
  expect(new URL(page.url()).origin).toBe(origin);

  await load(page, `${secret.origin}/`);
  await heard(page, 'error', { text: 'ERR_BLOCKED_BY_CLIENT', url: `${secret.origin}/`, isPage: true });
  // The same program under another name, so that a block on the numeric address alone would not be
  // enough.
  await load(page, `${secret.origin.replace('127.0.0.1', 'localhost')}/`);
  await heard(page, 'error', expect.objectContaining({ url: expect.stringContaining('localhost') }));
  expect(secret.asked).toEqual([]);
});

test('the client decides where a page may go, and only its own page may call handlers', async ({
  page,
  stage: _,
  sites: [site, other],
}) => {
  // The button writes the handler's answer, or the message of its error, on itself, where the test
  // can read it.
  const call = `<button onclick="lumacast.callHandler('pay', 5).then(t => this.textContent = t, e => this.textContent = e.message)">付款</button>`;
  serve(site, {
    '/': `${call}<a href="myapp://open">应用</a><a href="/no">禁止</a><a href="/next" target="_top">下一页</a>`,
    '/next': `<a href="${other.origin}/" target="_blank">别处</a><a onclick="history.back()">返回</a>`,
    '/jump': `${other.origin}/form`,
  });
  serve(other, {
    '/': call,
    '/form': `<form method="post" action="${site.origin}/paid"><input name="sum" value="5"><button>提交</button></form>`,
  });
  await page.evaluate((url) => {
    const asked: string[] = [];
    // `push` returns the new length, which is above zero, so this notes each address and then
    // refuses only those ending in `/no`. The count in the answer is 2 after the two links: the
    // client's own load is not asked about.
    window.view = window.stage.open({ navigation: (to) => asked.push(to) > 0 && !to.endsWith('/no') });
    window.view.addHandler('pay', (sum) => `${asked.length} 次，${sum} 元`);
    window.stage.show(window.view);
    window.view.load(url);
  }, `${site.origin}/`);
  const frame = guest(page);
  await frame.getByText('应用').tap();
  await frame.getByText('禁止').tap();
  await frame.getByRole('button').tap();
  await expect(frame.getByText('2 次，5 元')).toBeVisible();
  expect(site.asked).not.toContain('GET /no');

  await frame.getByText('下一页').tap();
  await frame.getByText('返回').tap();
  await expect(frame.getByText('付款')).toBeVisible();
  await frame.getByText('下一页').tap();
  await frame.getByText('别处').tap();
  // This is the other site's button. The handler was added to the same view but may not answer a
  // page of another origin.
  await frame.getByText('付款').tap();
  await expect(frame.getByText('There is no handler pay')).toBeVisible();

  await load(page, `${site.origin}/jump`);
  await frame.getByText('提交').tap();
  // `/paid` has no entry, so the 404 is expected; what matters is that the form arrives as a POST,
  // after a redirect to the other site and back.
  await heard(page, 'http', { status: 404, url: `${site.origin}/paid` });
  expect(site.asked).toContain('POST /paid');
});

test('a page opens a window, fills it later and closes it', async ({ page, stage: _, sites: [site] }) => {
  serve(site, {
    '/': `<button onclick="w = window.open('', '_blank'); setTimeout(() => { w.location.href = '/pay' })">支付</button>`,
    '/pay': '<p>收银台</p><button onclick="window.close()">完成</button>',
  });
  await page.evaluate((url) => {
    // The opened view takes the place of `main`, which stays alive unseen. On closing, the opened
    // view is disposed of first and `main` is shown again, with its button still there.
    const main = window.stage.open({
      newWindow(opened) {
        window.stage.show(opened);
        return {
          closeWindow: () => {
            opened.dispose();
            window.stage.show(main);
          },
        };
      },
    });
    window.stage.show(main);
    main.load(url);
  }, `${site.origin}/`);
  // Bound to the place and not to a view, so the same locator finds whichever page is shown at the
  // moment.
  const shown = page.getByRole('region', { name: 'upper' }).frameLocator('iframe');
  await shown.getByText('支付').tap();
  await expect(shown.getByText('收银台')).toBeVisible();
  await shown.getByText('完成').tap();
  await expect(shown.getByText('支付')).toBeVisible();
});

test('a page that cannot be had says why; a text is a page too', async ({ page, stage: _, sites: [site] }) => {
  serve(site, {});
  await load(page, `${site.origin}/gone`);
  await heard(page, 'http', { status: 404, url: `${site.origin}/gone` });
  await expect(guest(page).getByText('没有这个页面')).toBeVisible();

  site.answer = (request) => void request.socket.destroy();
  await page.evaluate(() => window.view.reload());
  await heard(page, 'error', { text: 'ERR_CONNECTION_RESET', url: `${site.origin}/gone`, isPage: true });

  // The same when it breaks off later, but before anything of the page could be shown.
  for (const [at, start] of ['', '<!doctype html><h1>Half of'].entries()) {
    site.answer = (request, response) => {
      response.writeHead(200, { 'content-type': 'text/html' }).flushHeaders();
      response.write(start);
      setTimeout(() => request.socket.destroy(), 50);
    };
    await page.evaluate((url) => window.view.load(url), `${site.origin}/later${at}`);
    await heard(page, 'error', { text: 'ERR_CONNECTION_RESET', url: `${site.origin}/later${at}`, isPage: true });
  }

  await page.evaluate(() => window.view.load('file:///etc/passwd'));
  await heard(page, 'error', { text: 'ERR_INVALID_URL', url: 'file:///etc/passwd', isPage: true });

  await page.evaluate(() => window.view.loadHtml('<!DOCTYPE html><title>文</title><p>一段文字</p>'));
  await expect(guest(page).getByText('一段文字')).toBeVisible();
  // `CSS1Compat` is the standards mode, which a page gets only if its doctype is kept on the way
  // into the view.
  expect(await run(page, 'document.compatMode + document.title')).toBe('CSS1Compat文');
});

test('a page outlives the host that brought it', async ({ page, stage, sites: [site] }) => {
  serve(site, { '/': '<button onclick="fetch(`/more`).then((r) => (this.textContent = r.status))">更多</button>' });
  await load(page, `${site.origin}/`);
  await heard(page, 'stop');
  await stage.restartHost();
  // The host may need a moment to come back, so the tap is repeated until a fetch gets through.
  // The site has no `/more`, so a 404 on the button is the success here.
  await expect(async () => {
    await guest(page).getByRole('button').tap({ timeout: 500 });
    await expect(guest(page).getByText('404')).toBeVisible({ timeout: 500 });
  }).toPass();
  expect(site.asked.filter((one) => one === 'GET /')).toHaveLength(1);
});

test('steps inside of a page leave the back gesture to the client', async ({ page, stage: _, sites: [site] }) => {
  serve(site, {
    '/': `<a href="/two">二</a><a href="/hop">跳</a>`,
    '/hop': '<script>setTimeout(() => { location.href = "/two" }, 100)</script>',
    '/two': `<a href="#part">节</a><button onclick="history.pushState(1, '', '/three')">三</button>`,
  });
  await page.getByPlaceholder('说点什么').tap();
  await page.keyboard.press('Escape');
  await load(page, `${site.origin}/`);
  await guest(page).getByText('二').tap();
  await guest(page).getByText('节').tap();
  await guest(page).getByText('三').tap();
  await page.evaluate(() => {
    window.view.addHandler('x', () => {});
    void window.stage.phone.ask('settings', {}, undefined);
  });
  await expect(page.getByText('应用信息')).toBeVisible();
  // The page has made several steps of its own by now, but this one has to close the phone's
  // settings and leave the page at `/three`.
  await page.goBack();
  await expect(page.getByText('应用信息')).toBeHidden();
  expect(await run(page, 'location.pathname')).toBe('/three');
});

test('back leads from page to page, and a link to a file leaves the page as it is', async ({
  page,
  stage: _,
  sites: [site],
}) => {
  const pages: Record<string, string> = {
    '/': `<input><a href="/file.zip">文件</a><a href="/paper" download>保存</a><a href="/two">二</a><a href="/hop">跳</a>`,
    '/hop': '<script>setTimeout(() => { location.href = "/two" }, 100)</script>',
    '/two': `<a href="#end">节</a><p style="height:2000px">第二页</p><p id="end">尾</p>`,
  };
  // Whatever is not in the list comes as a zip file, `/paper` included.
  site.answer = (request, response) => {
    const text = pages[request.url!];
    const type = text ? 'text/html; charset=utf-8' : 'application/zip';
    response.writeHead(200, { 'content-type': type }).end(text ?? 'PK');
  };
  await page.evaluate((url) => {
    // An event with two values is noted as a pair, one with a single value as it is.
    const hear = (name: string) => (value: unknown, more?: unknown) =>
      void window.stage.events.push([name, more === undefined ? value : [value, more]]);
    window.view = window.stage.open({ ways: hear('ways'), file: hear('file') });
    window.stage.show(window.view);
    window.view.load(url);
  }, `${site.origin}/`);
  await guest(page).getByRole('textbox').fill('半句话');
  await guest(page).getByText('文件').tap();
  await heard(page, 'file', [`${site.origin}/file.zip`, false]);
  await guest(page).getByText('保存').tap();
  await heard(page, 'file', [`${site.origin}/paper`, false]);
  // The half sentence would be lost if either link had replaced or reloaded the page.
  await expect(guest(page).getByRole('textbox')).toHaveValue('半句话');
  expect(await page.evaluate(() => window.view.url)).toBe(`${site.origin}/`);

  const lastWay = async () => (await events(page)).findLast(([name]) => name === 'ways')?.[1];
  expect(await lastWay()).toBe(false);
  await guest(page).getByText('二').tap();
  await guest(page).getByText('节').tap();
  await expect.poll(() => run(page, 'scrollY')).toBeGreaterThan(500);
  const back = () => page.evaluate(() => window.view.goBack());
  // The first step back only undoes the jump within the second page, so there is still a way back;
  // the next one reaches the first page, where it ends.
  await back();
  await expect.poll(() => run(page, 'scrollY')).toBe(0);
  expect(await lastWay()).toBe(true);
  await back();
  await expect(guest(page).getByText('文件')).toBeVisible();
  expect(await lastWay()).toBe(false);

  // Nobody comes back to a page that leads on by itself.
  await guest(page).getByText('跳').tap();
  await expect(guest(page).getByText('第二页')).toBeVisible();
  // If `/hop` had kept a step of its own, this would land on it and be sent on to the second page
  // again 100 ms later.
  await back();
  await expect(guest(page).getByText('文件')).toBeVisible();

  await load(page, `${site.origin}/first.zip`);
  // True where the client's own load led to the file, false above where a link in a page did.
  await heard(page, 'file', [`${site.origin}/first.zip`, true]);
});

test('a page that asks without an end can be left, and opens no windows as it likes', async ({
  page,
  stage: _,
  sites: [site],
}) => {
  serve(site, {
    '/': '<script>for (let n = 0; n < 50; n++) window.open("/other"); for (;;) alert("留下来");</script>',
    '/other': '另一页',
  });
  await page.evaluate((url) => {
    let count = 0;
    window.view = window.stage.open({
      newWindow: () => {
        window.stage.events.push(['window', ++count]);
        return {};
      },
    });
    window.stage.show(window.view);
    window.view.load(url);
  }, `${site.origin}/`);
  // The first two alerts are ordinary ones. The third comes with the question whether to stay, and
  // declining it has to end a script that would never stop by itself.
  for (let times = 0; times < 2; times++) await page.getByRole('button', { name: '确定' }).tap();
  await expect(page.getByText('要继续停留吗')).toBeVisible();
  await page.getByRole('button', { name: '取消' }).tap();
  await heard(page, 'error', expect.objectContaining({ text: 'ERR_ABORTED' }));
  await expect(page.getByRole('button', { name: '确定' })).toHaveCount(0);
  // The call that loaded the page counts as a touch for some seconds.
  expect((await events(page)).filter(([name]) => name === 'window').length).toBeLessThan(7);
});
