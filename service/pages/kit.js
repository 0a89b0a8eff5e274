/** What the service put into this page. */
export const data = JSON.parse(document.getElementById('data').textContent);

/** Makes an element: `el('button', { class: 'action', onclick }, 'text', child)`. Texts never become markup. */
export function el(name, attributes = {}, ...children) {
  const element = document.createElement(name);
  for (const [key, value] of Object.entries(attributes)) {
    if (key.startsWith('on')) element[key] = value;
    else if (value === true) element.setAttribute(key, '');
    else if (value !== false && value !== undefined) element.setAttribute(key, value);
  }
  element.append(...children.filter((each) => each !== undefined && each !== null));
  return element;
}

/** A drawing from this code's own markup; never from data. */
export function drawing(markup) {
  const template = document.createElement('template');
  template.innerHTML = markup;
  return template.content.firstElementChild;
}

const icon = (shape) =>
  drawing(
    `<svg width="22" height="22" viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="1.8" stroke-linecap="round" stroke-linejoin="round">${shape}</svg>`,
  );

export const icons = {
  close: () => icon('<path d="M6 6l12 12M18 6L6 18"/>'),
  gift: () =>
    icon('<path d="M4 11h16v9H4zM3 7h18v4H3zM12 7v13M12 7c-5 0-5-5-2-5 2 0 2 3 2 5zm0 0c5 0 5-5 2-5-2 0-2 3-2 5z"/>'),
  heart: () =>
    icon('<path fill="#f04142" stroke="none" d="M12 21C5 15 2 12 2 8a5 5 0 0 1 10-2 5 5 0 0 1 10 2c0 4-3 7-10 13z"/>'),
};

export const show = (...children) => document.querySelector('main').replaceChildren(...children);

export const yuan = (fen) => `¥${(fen / 100).toFixed(2)}`;

/** Asks this page's own address for a change and gives the answer, or throws its text. */
export async function post(body = {}) {
  let reply;
  try {
    reply = await fetch(location.pathname, { method: 'POST', body: JSON.stringify(body) });
  } catch {
    throw new Error('网络连接失败，请检查后重试');
  }
  const answer = await reply.json().catch(() => ({ error: '服务器繁忙，请稍后重试' }));
  if (!reply.ok) throw new Error(answer.error);
  return answer;
}
