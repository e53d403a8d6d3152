/**
 * The translator file: the page translators and the dictionary, apart from the page script. Every
 * module that is exported from here is missing in the remote variant, which finds its names outside.
 */
export {};
