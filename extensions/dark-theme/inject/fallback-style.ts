/** Covers a page in the default dark colours until its theme arrives. */
export const fallbackCSS = `html, body, body :not(iframe) {
    background-color: #181a1b !important;
    border-color: #776e62 !important;
    color: #e8e6e3 !important;
}
html, body {
    opacity: 1 !important;
    transition: none !important;
}
div[style*="background-color: rgb(135, 135, 135)"] {
    background-color: #878787 !important;
}`;
