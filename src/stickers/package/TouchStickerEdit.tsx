/*
 * Edits one function of one sticker, picked by the code and type in the route. The
 * PasterFuncDetailStore holds the edited function and does the loading, checking and saving, while
 * CareEditorPage decides when these are called. The header and the sections read func and report
 * through change, so edits end up in that one store.
 */
import { observer } from 'mobx-react-lite';
import { Fragment, useState } from 'react';
import { Text, View } from 'react-native';
import { CareEditorPage } from '../../customer/care/CareEditorPage';
import type { ScreenProps } from '../../navigation/ScreenProps';
import { PasterFuncDetailStore } from '../PasterFuncDetailStore';
import { sectionsOf } from '../stickerFunctions';
import { CommonHeader } from './editing/CommonHeader';
import { sectionViews } from './editing/sectionViews';
import { useStickerOperations } from './useStickerOperations';
import { useTouchStickerConstant, useTouchStickerThemedStyle } from './useTouchSticker';

/** Sets up one function of a sticker. */
export const TouchStickerEdit = observer(function TouchStickerEdit(
  props: ScreenProps<{ code: string; type: string }>,
) {
  const { code, type } = props.route.params;
  const operations = useStickerOperations();
  const styles = useTouchStickerThemedStyle().edit;
  const { nothingToSetUp } = useTouchStickerConstant().edit;
  const [store] = useState(() => new PasterFuncDetailStore(code, type, operations));
  // Reading func here, inside the observer, makes the page draw again after a change. The page
  // passes contentHasChange and fault as functions, so they are read when asked for and not frozen
  // at the last render.
  const { func, change } = store;
  // The type decides which sections appear; with none, the header stays and a hint follows it.
  // Section views are called as plain functions, so a hook inside one would count as a hook of
  // this component.
  const sections = sectionsOf(type);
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
      <CommonHeader
        title={func.title}
        subTitle={func.subTitle}
        onValueChange={(title, subTitle) => change({ title, subTitle })}
      />
      <View style={styles.gap} />
      {sections.map((section) => (
        <Fragment key={section}>{sectionViews[section]({ func, change })}</Fragment>
      ))}
      {sections.length ? null : <Text style={styles.hint}>{nothingToSetUp}</Text>}
    </CareEditorPage>
  );
});
