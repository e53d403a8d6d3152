import { applyImageProxy } from '../../core/image-proxy.ts';
import { notifyAndLog } from '../../core/logged-request.ts';
import { BaseSettingsModule } from '../base-module.ts';
import {
  createPlainField,
  createSection,
  createSelect,
  createSwitchRow,
  setValue,
} from '../controls.ts';
import { createElement } from '../../core/create-element.ts';

const SWITCH_KEY = 'enable_img_proxy';
const MODE_KEY = 'img_proxy_mode';
const PREFIX_KEY = 'img_proxy_prefix';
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
    this.#address.group.id = 'setting-img-proxy-custom-group';
    address.inputMode = 'url';
    isOn.addEventListener('change', () => {
      GM_setValue(SWITCH_KEY, isOn.checked);
      applyImageProxy(isOn.checked);
      notifyAndLog(
        isOn.checked
          ? '已开启文章图片代理，当前页面的文章图片已切换为代理地址。'
          : '已关闭文章图片代理，当前页面的文章图片已恢复原图链接。',
        NOTICE_TITLE,
      );
    });
    mode.addEventListener('change', () => {
      changeProxy(MODE_KEY, mode.value);
      this.onShow();
    });
    address.addEventListener('change', () => {
      const prefix = address.value.trim();
      changeProxy(PREFIX_KEY, prefix);
      notifyAndLog(
        prefix ? '图片代理服务地址已更新。' : '已清空自定义代理服务地址，将使用默认服务。',
        NOTICE_TITLE,
      );
    });
  }

  override onShow(): void {
    const mode = GM_getValue(MODE_KEY, 'default');
    this.#switch.control.checked = GM_getValue(SWITCH_KEY, false);
    setValue(this.#mode.control, mode);
    setValue(this.#address.control, GM_getValue(PREFIX_KEY, ''));
    this.#address.group.style.display = mode === 'custom' ? '' : 'none';
  }
}

/** The page's images are known as proxied ones by the address in force, so they go back first. */
function changeProxy(key: string, value: string): void {
  const isOn = GM_getValue(SWITCH_KEY, false);
  if (isOn) applyImageProxy(false);
  GM_setValue(key, value);
  if (isOn) applyImageProxy(true);
}
