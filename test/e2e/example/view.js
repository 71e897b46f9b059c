// @ts-nocheck: it sees what the preload publishes, which no declaration knows
window.questions.onQuestion((text) => {
  document.querySelector("h1").textContent = text;
});
document.querySelector("button").addEventListener("click", () => window.questions.answer(true));
