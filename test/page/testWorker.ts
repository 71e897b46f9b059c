import { parseProposal } from "#app/components/views/ProposalDetailsPage/helpers/ProposalBody/parseProposal.ts";

/** Takes the place of the worker that parses a proposal's text, since the tests' pages have no workers. */
export class TestWorker implements Pick<Worker, "onmessage" | "onerror" | "postMessage" | "terminate"> {
  onmessage: Worker["onmessage"] = null;
  onerror: Worker["onerror"] = null;
  private isEnded = false;
  postMessage(text: string) {
    queueMicrotask(() => {
      if (this.isEnded) return;
      const worker = this as unknown as Worker;
      try {
        this.onmessage?.call(worker, new MessageEvent("message", { data: parseProposal(text) }));
      } catch (error) {
        this.onerror?.call(worker, new ErrorEvent("error", { error }));
      }
    });
  }
  terminate() {
    this.isEnded = true;
  }
}
