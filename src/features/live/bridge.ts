/** Runs in the live application after each load: however it is used to calling a phone, its calls arrive here. */
export const bridge = `(() => {
  if (window.__lumacastBridge) return;
  window.__lumacastBridge = true;
  const forward = (action, data) => window.lumacast?.callHandler('onEvent', action, JSON.stringify(data ?? {}));
  window.Android ??= {};
  window.Android.onEvent = (action, text) => {
    let data = {};
    try { data = JSON.parse(text); } catch {}
    forward(action, data);
  };
  window.webkit ??= {};
  window.webkit.messageHandlers ??= {};
  window.webkit.messageHandlers.onEvent = { postMessage: (message) => forward(message.action, message.data) };
})()`;
