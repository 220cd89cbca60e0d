export const HISTORY_CHANGED = 'navigationStateChange';

/** Runs in every opened page: it tells of steps that the device doesn't notice by itself. */
export function getInjectedJavaScript(extraScript = '') {
  return `(function () {
  function tell() { window.ReactNativeWebView.postMessage('${HISTORY_CHANGED}'); }
  ['pushState', 'replaceState'].forEach(function (name) {
    var original = history[name];
    history[name] = function () {
      var result = original.apply(history, arguments);
      tell();
      return result;
    };
  });
  window.addEventListener('popstate', tell);
})();
${extraScript}
true;`;
}
