/*
 * The checkout page, showing an order as unpaid, paid or cancelled. stand picks the view from the
 * order's data, first from the page's own and then from the service's answer to each press. Each
 * view replaces the whole of main, so nothing from the one before remains.
 */
import { data, drawing, el, post, show, yuan } from './kit.js';

const row = (name, value) => el('div', {}, el('span', {}, name), el('span', {}, value));

const seal = () => drawing('<svg class="seal" viewBox="0 0 64 64"><path d="M20 33l9 9 16-18"/></svg>');

function paid(order) {
  show(
    el(
      'section',
      { class: 'card sum', role: 'status' },
      seal(),
      el('h1', {}, '支付成功'),
      el('p', { class: 'figure' }, yuan(order.price)),
      el('p', { class: 'faint' }, '可以关闭本页，回到云帆继续'),
    ),
  );
}

const cancelled = () =>
  show(
    el(
      'section',
      { class: 'card sum', role: 'status' },
      el('h1', {}, '已取消支付'),
      el('p', { class: 'faint' }, '没有扣款。可以关闭本页，回到云帆重新下单'),
    ),
  );

/**
 * The payment time is looked at first, so an order that has one shows as paid even if it is also
 * marked cancelled.
 */
const stand = (order) => (order.pay_time > 0 ? paid(order) : order.cancelled ? cancelled() : unpaid(order));

function unpaid(order) {
  const failed = el('p', { class: 'failed', role: 'alert', hidden: true });
  const press = (given) => async () => {
    // Both buttons lock, so one order can't be paid and cancelled at once. Only a failure unlocks
    // them, since success redraws the page. `buttons` is declared further down, but is read only
    // on a click.
    for (const button of buttons) button.disabled = true;
    failed.hidden = true;
    try {
      stand(await post(given));
    } catch (error) {
      failed.textContent = error.message;
      failed.hidden = false;
      for (const button of buttons) button.disabled = false;
    }
  };
  const buttons = [
    el('button', { class: 'action', 'data-testid': 'confirm-payment', onclick: press({}) }, '确认支付'),
    el('button', { class: 'quiet', onclick: press({ cancel: true }) }, '取消支付'),
  ];
  show(
    el(
      'section',
      { class: 'card sum' },
      el('p', { class: 'soft' }, order.channel),
      el('p', { class: 'figure' }, yuan(order.price)),
      el('p', { class: 'faint' }, '演示支付，不会扣真实的钱'),
    ),
    el(
      'section',
      { class: 'card rows' },
      row('商品', order.description),
      row('订单号', order.order_number),
      row('下单时间', new Date(order.create_time).toLocaleString('sv')),
    ),
    failed,
    ...buttons,
  );
}

stand(data);
