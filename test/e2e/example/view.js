// @ts-nocheck: the objects that the preload script exposes have no type declarations
window.questions.onQuestion((text) => {
  document.querySelector("h1").textContent = text;
});
document.querySelector("button").addEventListener("click", () => window.questions.answer(true));
