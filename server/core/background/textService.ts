import { spokenNow } from '../texts/say';

export interface Said {
  role: 'user' | 'assistant';
  content: string;
}

/** Devices wait for half a minute. */
const LONGEST_MS = 20_000;

export const hasTextService = () => Boolean(process.env.TEXT_SERVICE_URL);

/**
 * Has the service that README.md describes answer the last thing that was said; nothing where there is
 * none, or where it fails or takes too long.
 */
export async function writeOutside(task: string, talk: Said[], language: unknown = spokenNow()) {
  const { TEXT_SERVICE_URL: url, TEXT_SERVICE_KEY: key, TEXT_SERVICE_MODEL: model } = process.env;
  if (!url) return;
  const content = `${task}\nWrite in this language: ${language}`;
  try {
    const response = await fetch(url, {
      method: 'POST',
      headers: {
        'Content-Type': 'application/json',
        ...(key && { Authorization: `Bearer ${key}` }),
      },
      body: JSON.stringify({ model, messages: [{ role: 'system', content }, ...talk] }),
      signal: AbortSignal.timeout(LONGEST_MS),
    });
    const answer = response.ok ? await response.json() : undefined;
    const text = answer?.choices?.[0]?.message?.content;
    if (typeof text === 'string' && text.trim()) return text.trim();
    console.error(`The text service gave no text (${response.status})`);
  } catch (error) {
    // What the error says can hold the key.
    console.error(`The text service failed: ${(error as Error).name}`);
  }
}
