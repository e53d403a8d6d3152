/** Two categories are explained in the work form and in the key to the symbols. */
export const genExplained = '没有恋爱或性关系，或者此类关系不是作品的重点';
export const multiExplained = '不止一组配对，或者由多位伴侣组成的配对';
