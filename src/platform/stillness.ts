import { AccessibilityInfo } from 'react-native';

/** Whether the user has asked his device for less motion. Nothing moves before it has answered. */
export const stillness = { isWanted: true };

const note = (isWanted: boolean) => {
  stillness.isWanted = isWanted;
};
AccessibilityInfo.isReduceMotionEnabled().then(note, () => undefined);
AccessibilityInfo.addEventListener('reduceMotionChanged', note);
