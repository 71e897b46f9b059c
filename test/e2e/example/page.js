// @ts-nocheck: the objects that the preload script exposes have no type declarations
// the page's first script: the bridge must already exist
window.bridgeAtStart = typeof window.bridge;
window.greetings = [];
window.bridge.on("greeting", (...args) => window.greetings.push(args));
