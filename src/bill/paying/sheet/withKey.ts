import { typedHere } from '../../../components/form/typedHere';
import { shortFigure } from '../../../core/texts/figureText';

/** What a key of the page makes of a number: a 0 behind "1.25" makes a thousand of it where people write that so. */
export const withKey = (typed: string, key: string) =>
  typedHere(shortFigure(typed + key)) ?? typed + key;
