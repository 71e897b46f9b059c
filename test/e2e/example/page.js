// @ts-nocheck: it sees what the preload publishes, which no declaration knows
// runs first in the page: the bridge must be there already
window.bridgeAtStart = typeof window.bridge;
window.greetings = [];
window.bridge.on("greeting", (...args) => window.greetings.push(args));
