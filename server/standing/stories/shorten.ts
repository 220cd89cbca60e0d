import { comparePair, liveAgain } from './comparePair';
import type { Story } from './story';
import type { StoryShop } from './storyShop';

/** The fewest steps of a story after which two customers still differ. */
export function shorten(story: Story, shop: StoryShop): Story {
  for (const place of [...story.keys()].reverse()) {
    if (!story[place]) continue;
    // What needs the missing step isn't possible, and goes with it.
    const shorter = liveAgain(story.with(place, undefined), shop);
    if (comparePair(shorter)?.isSame === false) return shorten(shorter.story, shop);
  }
  return story;
}
