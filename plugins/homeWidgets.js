const { mkdirSync, readFileSync, writeFileSync } = require('node:fs');
const { join } = require('node:path');
const {
  AndroidConfig,
  IOSConfig,
  withEntitlementsPlist,
  withInfoPlist,
  withPlugins,
  withStringsXml,
  withXcodeProject,
} = require('expo/config-plugins');

/** The package for iPhones calls the widgets' part of the application so. */
const TARGET = 'ExpoWidgetsTarget';

const NAMES = ['widget_name', 'widget_description'];

/** What the list of widgets says about ours, in the language of this file. */
function textsIn(config, file) {
  const { projectRoot } = config._internal;
  return JSON.parse(readFileSync(join(projectRoot, file), 'utf8')).android;
}

/** For a phone in none of the languages: the others come with "locales" in app.json. */
const withAndroidTexts = (config, texts) =>
  withStringsXml(config, (changed) => {
    const items = NAMES.map((name) => ({ $: { name }, _: texts[name] }));
    AndroidConfig.Strings.setStringItem(items, changed.modResults);
    return changed;
  });

/** The widgets' part has texts of its own, which the English ones lead to. */
const withAppleTexts = (config, english) =>
  withXcodeProject(config, (changed) => {
    const project = changed.modResults;
    const targetUuid = project.findTargetKey(TARGET);
    if (!project.buildPhase('Resources', targetUuid)) {
      project.addBuildPhase([], 'PBXResourcesBuildPhase', 'Resources', targetUuid);
    }
    for (const [language, file] of Object.entries(config.locales)) {
      const texts = textsIn(config, file);
      const folder = `${language}.lproj`;
      const filepath = `${folder}/Localizable.strings`;
      const lines = NAMES.map((name) => `"${english[name]}" = "${texts[name]}";\n`);
      const root = join(changed.modRequest.platformProjectRoot, TARGET);
      mkdirSync(join(root, folder), { recursive: true });
      writeFileSync(join(root, filepath), lines.join(''));
      const groupName = `${TARGET}/${folder}`;
      IOSConfig.XcodeUtils.ensureGroupRecursively(project, groupName);
      IOSConfig.XcodeUtils.addResourceFileToGroup({
        filepath,
        groupName,
        project,
        isBuildFile: true,
        targetUuid,
      });
    }
    return changed;
  });

/** The package asks for messages and live activities too: nothing here uses them, and Apple wants to be paid for the first. */
function withoutExtras(config) {
  const withoutPush = withEntitlementsPlist(config, (changed) => {
    delete changed.modResults['aps-environment'];
    return changed;
  });
  return withInfoPlist(withoutPush, (changed) => {
    delete changed.modResults.NSSupportsLiveActivities;
    delete changed.modResults.NSSupportsLiveActivitiesFrequentUpdates;
    return changed;
  });
}

/** A widget for the phone's home screen with the links that open a new bill. */
module.exports = (config) => {
  const english = textsIn(config, config.locales.en);
  // What comes first here has the last word.
  const prepared = withoutExtras(withAppleTexts(withAndroidTexts(config, english), english));
  return withPlugins(prepared, [
    [
      'expo-widgets',
      {
        bundleIdentifier: `${config.ios.bundleIdentifier}.widgets`,
        groupIdentifier: `group.${config.ios.bundleIdentifier}`,
        widgets: [
          {
            name: 'LinksWidget',
            displayName: english.widget_name,
            description: english.widget_description,
            ios: { supportedFamilies: ['systemMedium'] },
          },
        ],
      },
    ],
    [
      'react-native-android-widget',
      {
        widgets: [
          {
            name: 'LinksWidget',
            label: '@string/widget_name',
            description: '@string/widget_description',
            minWidth: '180dp',
            minHeight: '40dp',
            targetCellWidth: 4,
            targetCellHeight: 1,
            resizeMode: 'horizontal|vertical',
          },
        ],
      },
    ],
  ]);
};
