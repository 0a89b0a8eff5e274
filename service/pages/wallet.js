/*
 * Shows the demo wallet's balance and adds a chosen sum, taking the new balance from the service's
 * answer instead of reckoning it here.
 */
import { data, el, post, show, yuan } from './kit.js';

const failed = el('p', { class: 'failed', role: 'alert', hidden: true });
const balance = el('p', { class: 'figure', 'data-testid': 'nx-balance' }, yuan(data.balance));

async function add(money) {
  failed.hidden = true;
  try {
    balance.textContent = yuan((await post({ money })).balance);
  } catch (error) {
    failed.textContent = error.message;
    failed.hidden = false;
  }
}

/**
 * Labels are in yuan, sums in fen: ¥100 is sent as 10000, and ¥5000 as 500000, within the
 * service's limit of 1,000,000.
 */
const amounts = [100, 500, 1000, 5000].map((each) => el('button', { onclick: () => add(each * 100) }, `+ ¥${each}`));

show(
  el(
    'section',
    { class: 'card sum' },
    el('p', { class: 'soft' }, `${data.username} 的 NX 钱包`),
    balance,
    el('p', { class: 'faint' }, '里面都是演示币，可以放心加'),
  ),
  el('h2', {}, '加一些演示币'),
  el('section', { class: 'amounts' }, ...amounts),
  failed,
);
