/*
 * Builds the editor of one function from data: formItems turns the function into rows, and each
 * row reports its new value to the store together with its item. CareEditorPage is handed the
 * store's loading, checking and saving.
 */
import { observer } from 'mobx-react-lite';
import { Fragment, useState } from 'react';
import { SeparatorLine } from '../../components/list/SeparatorLine';
import { CareEditorPage } from '../../customer/care/CareEditorPage';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { TutorialShowMode } from '../form/FuncFormItem';
import { FuncMultiTextRow } from '../form/FuncTextRows';
import { PasterFuncDetailStore } from '../PasterFuncDetailStore';
import { FuncFormRow } from './FuncFormRow';
import { formItems, tutorialOf } from './formItems';

/** Sets up one function of a sticker. */
export const PasterFuncEditScreen = observer(function PasterFuncEditScreen(
  props: ScreenProps<{ code: string; type: string }>,
) {
  const { code, type } = props.route.params;
  const [store] = useState(() => new PasterFuncDetailStore(code, type));
  const { func } = store;
  // Stands above the rows or below them; with any other mode it isn't drawn.
  const { mode, paragraphs } = tutorialOf(func);
  // The text is the key too, so the paragraphs of one function have to differ.
  const tutorial = paragraphs.map((value) => <FuncMultiTextRow key={value} formItem={{ value }} />);
  // Changes and fault go in as functions, so they are read when asked for and not at render. Rows
  // are keyed by field and part, so two rows on the same field need different parts.
  return (
    <CareEditorPage
      {...props}
      title={func.title}
      isReady={store.isLoaded}
      load={store.load}
      hasChanges={() => store.contentHasChange}
      fault={() => store.fault}
      save={store.save}
    >
      {mode === TutorialShowMode.Header ? tutorial : null}
      {formItems(func).map((item) => (
        <Fragment key={`${item.field}${item.part ?? ''}`}>
          <FuncFormRow formItem={item} onChange={(value) => store.updateValue(item, value)} />
          <SeparatorLine />
        </Fragment>
      ))}
      {mode === TutorialShowMode.Footer ? tutorial : null}
    </CareEditorPage>
  );
});
