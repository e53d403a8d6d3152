/*
 * Lets the reader turn the image proxy on, choose between the default and a custom service, and
 * enter the custom address. Each control saves its own setting when it changes, and onShow fills
 * the controls from the stored settings. The address field is visible only in custom mode. Changes
 * to the switch or the address are confirmed by a notice.
 */
import { createElement } from '../../core/create-element.ts';
import { imageProxySettings } from '../../core/image-proxy.ts';
import { notifyAndLog } from '../../core/logged-request.ts';
import { BaseSettingsModule } from '../base-module.ts';
import {
  createPlainField,
  createSection,
  createSelect,
  createSwitchRow,
  setValue,
} from '../controls.ts';

const { usesImageProxy, imageProxyMode, imageProxyPrefix } = imageProxySettings;
const NOTICE_TITLE = '实验性功能';
const HINT =
  '开启后，Quillmere会检测 AO3 文章内容结构（正文、简介、注释、评论）中是否包含图片，并将图片链接重写为代理地址，适用于原图无法直接加载的情况。关闭开关可恢复原图链接。此功能为实验性功能。';

/** Loads the images of works through a proxy. */
export class ExperimentalModule extends BaseSettingsModule {
  readonly #switch = createSwitchRow({ id: 'setting-enable-img-proxy', label: '代理文章图片' });
  readonly #mode = createSelect({
    id: 'setting-img-proxy-mode',
    label: '代理服务',
    choices: [
      { value: 'default', text: '使用默认代理服务' },
      { value: 'custom', text: '自定义代理服务' },
    ],
  });
  readonly #address = createPlainField({
    id: 'setting-img-proxy-url',
    label: '自定义服务地址',
    placeholder: 'https://proxy.example.com/url=',
    inputMode: 'url',
  });
  override readonly elements = [
    createSection(
      this.id,
      this.#switch.group,
      this.#mode.group,
      this.#address.group,
      createElement('p', { className: 'experimental-feature-hint' }, HINT),
    ),
  ];

  override onInit(): void {
    const { control: isOn } = this.#switch;
    const { control: mode } = this.#mode;
    const { control: address } = this.#address;
    // The id given to createPlainField names the field, so the group around it gets an id of its
    // own here.
    this.#address.group.id = 'setting-img-proxy-custom-group';
    isOn.addEventListener('change', () => {
      // Saved before the notice, which tells the reader that the page has already changed.
      usesImageProxy.save(isOn.checked);
      notifyAndLog(
        isOn.checked
          ? '已开启文章图片代理，当前页面的文章图片已切换为代理地址。'
          : '已关闭文章图片代理，当前页面的文章图片已恢复原图链接。',
        NOTICE_TITLE,
      );
    });
    mode.addEventListener('change', () => {
      imageProxyMode.save(mode.value);
      // Redraws from the mode just saved, which shows or hides the address field. The save has to
      // come first, or the select would jump back.
      this.onShow();
    });
    address.addEventListener('change', () => {
      // The change event comes when an edit is finished, not at each key, so half an address is
      // not saved while typing. Spaces alone are trimmed to an empty prefix, which gets the notice
      // about the default service.
      const prefix = address.value.trim();
      imageProxyPrefix.save(prefix);
      notifyAndLog(
        prefix ? '图片代理服务地址已更新。' : '已清空自定义代理服务地址，将使用默认服务。',
        NOTICE_TITLE,
      );
    });
  }

  override onShow(): void {
    const mode = imageProxyMode.read();
    this.#switch.control.checked = usesImageProxy.read();
    setValue(this.#mode.control, mode);
    setValue(this.#address.control, imageProxyPrefix.read());
    // Hiding the field leaves the stored address alone, so it is there again when the reader
    // returns to custom mode.
    this.#address.group.style.display = mode === 'custom' ? '' : 'none';
  }
}
