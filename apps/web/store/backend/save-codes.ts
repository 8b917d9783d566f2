/**
 * Marks what is saved, since an answer can get lost after the server has saved: until one has come, the
 * same body gets the same code, and is saved once.
 */
export function createSaveCodes() {
  let unanswered = { text: "", saveCode: "" };
  return {
    addTo<Body extends object>(body: Body): Body & { saveCode: string } {
      const text = JSON.stringify(body);
      if (text !== unanswered.text) {
        // Of a secret's length; one identifier is too short.
        const saveCode = (crypto.randomUUID() + crypto.randomUUID()).slice(0, 43);
        unanswered = { text, saveCode };
      }
      return { ...body, saveCode: unanswered.saveCode };
    },
    /** Passes the server's answer on: what is saved from now on is meant anew. */
    finish<Answer>(answer: Answer): Answer {
      unanswered.text = "";
      return answer;
    },
  };
}
