import { IconFont } from '../icons/IconFont';
import { SolidColors } from '../theme/ThemeKit';

/** A round badge with the number of a step: one, two or three. */
export function StepNumber({ step }: { step: number }) {
  const name = step === 1 ? 'one' : step === 2 ? 'two' : 'three';
  return (
    <IconFont
      name={name}
      size={24}
      color={SolidColors.red}
      circle
      viewSize={40}
      backgroundColor={`${SolidColors.red1}1A`}
    />
  );
}
