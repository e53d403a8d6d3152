/** The kinds of media by which the site sorts fandoms. */
export const fandomMedia: Record<string, string> = {
  'Anime & Manga': '动漫及漫画',
  'Books & Literature': '书籍及文学',
  'Cartoons & Comics & Graphic Novels': '卡通，漫画及图像小说',
  'Celebrities & Real People': '明星及真人',
  'Movies': '电影',
  'Music & Bands': '音乐及乐队',
  'Other Media': '其她媒体',
  'Theater': '戏剧',
  'TV Shows': '电视剧',
  'Video Games': '电子游戏',
  'Uncategorized Fandoms': '未分类的同人圈',
};
