import { Children, type ReactNode, useState } from 'react';
import { t } from '../../core/texts/i18n';
import { NoteLink } from './NoteLink';

const SHOWN = 3;

/** Notes above what somebody works on: the first ones, and the others once he asks for them. */
export function FirstNotes({ children }: { children: ReactNode }) {
  const [isWhole, setIsWhole] = useState(false);
  const notes = Children.toArray(children);
  if (isWhole || notes.length <= SHOWN) return notes;
  return (
    <>
      {notes.slice(0, SHOWN)}
      <NoteLink text={t('sectionViewMore')} onPress={() => setIsWhole(true)} />
    </>
  );
}
