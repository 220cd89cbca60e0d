import { makeAutoObservable } from 'mobx';
import { LocalEventKeys, LocalSettings } from '../../core/parameters/LocalSettings';
import { type TextKey, t } from '../../core/texts/i18n';
import { ClassLevel } from './ClassLevel';

/** The device remembers whether a class includes what lies below it. */
const { KV_KEY_CLASS_INCLUDE_SUB_LEVEL } = LocalEventKeys;

/** At which level a report shows the goods' classes, with what lies below them or without. */
export class ClassLevelChoice {
  includeSubLevel = LocalSettings.getLocalSettingByKeyAsync(KV_KEY_CLASS_INCLUDE_SUB_LEVEL) === '1';
  classLevel = ClassLevel.One;

  constructor() {
    makeAutoObservable(this);
  }

  get classLevels(): { title: string; level: ClassLevel }[] {
    const levels: [TextKey, ClassLevel][] = [
      ['classify', ClassLevel.All],
      ['level_one_category', ClassLevel.One],
      ['level_two_category', ClassLevel.Two],
      ['level_three_category', ClassLevel.Three],
    ];
    return levels
      .slice(this.includeSubLevel ? 1 : 0)
      .map(([title, level]) => ({ title: t(title), level }));
  }

  setClassLevel(level: ClassLevel) {
    this.classLevel = level;
  }

  switchIncludeSubLevel() {
    this.includeSubLevel = !this.includeSubLevel;
    const kept = this.includeSubLevel ? '1' : '0';
    LocalSettings.setLocalSettingByKey(KV_KEY_CLASS_INCLUDE_SUB_LEVEL, kept).catch(() => undefined);
    if (this.includeSubLevel && this.classLevel === ClassLevel.All)
      this.classLevel = ClassLevel.One;
  }
}
