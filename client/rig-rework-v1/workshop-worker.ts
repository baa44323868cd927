/** Makes the players' figures beside the page. */
addEventListener('message', () => postMessage('ready'));

export {};
